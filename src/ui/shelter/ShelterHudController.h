#pragma once

#include <string>

#include "ui/controllers/AbstractController.h"
#include "ui/shelter/ShelterHudView.h"

namespace battle {
class ClientMetaQuestManager;
}
namespace core {
class EventManager;
}
namespace meta {
class Account;
class IAlertNotificationManager;
}  // namespace meta

namespace ui {

class ModulesUiController;

// Shows the player at home who they are and what their quests want of them, and leads to the other screens of the
// shelter and to the global map.
class ShelterHudController final : public GenericController<ShelterHudView>, public ShelterHudView::IEventsHandler {
 public:
  ENGINE_TYPE(ShelterHudController)

  void InjectFrom(engine::Scope& scope) override;
  // Once the player's account is there. It has to stay until Shutdown.
  void Initialize(const meta::Account& account);
  void Shutdown();

  bool IsAvailable(meta::ShelterTabId tabId) const override;
  bool HasAlert(meta::ShelterTabId tabId) const override;
  void OnTabClick(meta::ShelterTabId tabName) override;

 private:
  void UpdateAccount();
  void UpdateQuests();

  engine::Ref<ModulesUiController> _modulesUiController;

  core::EventManager* _eventManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  const battle::ClientMetaQuestManager* _questManager = nullptr;
  const meta::Account* _account = nullptr;
  ShelterHudViewData _viewData;
  engine::Subscription _playClicks;
};

}  // namespace ui
