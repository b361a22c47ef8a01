#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "ui/controllers/AbstractController.h"
#include "ui/shelter/ShelterHudView.h"

namespace battle {
class ClientMetaQuestManager;
}
namespace core {
class EventManager;
}
namespace engine {
class ClipPlayer;
}
namespace meta {
class Account;
class IAlertNotificationManager;
class ShelterModulesManager;
struct TabData;
}  // namespace meta

namespace ui {

class HintBoxController;
class ModulesUiController;
class QuestGuidelineManager;
class ShowHintBoxEventArgs;
class UiManager;

// What the player sees at home while no full screen is open: the buttons to the other screens, the global map and the
// settings. It opens nothing itself: it tells by events what the player wants. Quests also show their hints here.
class ShelterHudController final : public GenericController<ShelterHudView>, public ShelterHudView::IEventsHandler {
 public:
  ENGINE_TYPE(ShelterHudController)

  // A control of the HUD that quests can have the player follow, and the tab to which it leads.
  struct FollowGuidelineHelper {
    ENGINE_RECORD(FollowGuidelineHelper)
    int32_t UiControlId = 0;
    meta::ShelterTabId TabName = meta::ShelterTabId::NullTab;
  };

  void InjectFrom(engine::Scope& scope) override;
  // Once the player's account is there, and the modules know it. It has to stay until Shutdown.
  void Initialize(const meta::Account& account);
  void Shutdown();

  // The part with the buttons; hints are seen all the same.
  void SetShelterPanelVisible(bool value);
  bool IsPanelVisible() const { return _shelterPanelView.Get()->IsVisible(); }
  int32_t GetUiElementId() const;  // of the panel; -1 when it has none
  void PlayStartupAnimation() const;

  void EnterShelterModule(const meta::TabData& tabData) const;
  void EnterGlobalMap() const;
  // Whether a quest has the player go elsewhere first. Then he is told so.
  bool IsFollowGuidelineRequired(const meta::TabData& tabData) const;

  bool HasTab(meta::ShelterTabId tabId) const override;
  bool IsAvailable(meta::ShelterTabId tabId) const override;
  bool HasAlert(meta::ShelterTabId tabId) const override;
  void OnTabClick(meta::ShelterTabId tabName) override;
  void OnSettingsClick() override;
  void OnDeployClick() override { EnterGlobalMap(); }

 private:
  bool HasAlertInInventory() const;
  bool HasAlertInBuild() const;
  void HandleShowHintBoxEvent(const ShowHintBoxEventArgs& eventArgs);
  void UpdateGuidelines() const;

  engine::Ref<ModulesUiController> _modulesUiController;
  engine::Ref<BaseView> _shelterPanelView;
  engine::Ref<HintBoxController> _hintBoxController;
  engine::Ref<engine::ClipPlayer> _shelterPanelAnimation;  // when the player comes home; may be none

  std::vector<FollowGuidelineHelper> _followGuidelineHelper;

  UiManager* _uiManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  const meta::ShelterModulesManager* _modulesManager = nullptr;
  const meta::Account* _account = nullptr;
  std::vector<core::UniqueId> _moduleIdsForBuildAlertCheck;
  core::UniqueId _storageModuleId;  // empty without one
};

}  // namespace ui
