#pragma once

#include "items/operations/processing/ItemsOperationContext.h"
#include "ui/controllers/AbstractController.h"
#include "ui/screens/InputLock.h"

namespace battle {
class ClientMetaQuestManager;
class ILightingManager;
}  // namespace battle
namespace core {
class EventManager;
}
namespace meta {
class Account;
}

namespace ui {

class GlobalMapFakeController;
class GlobalMapFakeManager;
class ModulesUiController;
class QuestGuidelineManager;
class SharedControllers;
class ShelterHudController;
class TransitionController;

// All screens of the shelter: what is seen at home, and the full screens to which it leads.
class ShelterUiController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ShelterUiController)

  void InjectFrom(engine::Scope& scope) override;
  // Gives it its screen.
  void SetGlobalMapManager(GlobalMapFakeManager& globalMapFakeManager);
  // Once the player's account is there. Both have to stay until Shutdown.
  void Initialize(const meta::Account& account, const items::ItemsOperationContext::IDataProvider& dataProvider);
  void Shutdown();

  ui::SharedControllers& SharedControllers() const;

 private:
  void OpenGlobalMap();
  void SetGlobalMapVisible(bool value);

  engine::Ref<ShelterHudController> _shelterHudController;
  engine::Ref<ModulesUiController> _modulesUiController;
  engine::Ref<ui::SharedControllers> _sharedControllers;
  engine::Ref<GlobalMapFakeController> _globalMapFakeController;
  engine::Ref<TransitionController> _transitionController;

  core::EventManager* _eventManager = nullptr;
  const battle::ILightingManager* _lightingManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  const battle::ClientMetaQuestManager* _questManager = nullptr;
  engine::Ref<GlobalMapFakeManager> _globalMapFakeManager;
  InputLock _transitionLock;
};

}  // namespace ui
