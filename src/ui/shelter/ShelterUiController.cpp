#include "ui/shelter/ShelterUiController.h"

#include "battle/client/home/ClientMetaQuestManager.h"
#include "battle/stage/effects/LightingManager.h"
#include "core/events/EventManager.h"
#include "engine/platform/Platform.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/guidance/GuidanceEvents.h"
#include "ui/controllers/SharedControllers.h"
#include "ui/controllers/TransitionController.h"
#include "ui/globalmap/GlobalMapEvents.h"
#include "ui/globalmap/GlobalMapFakeManager.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/screens/UiManager.h"
#include "ui/shelter/ModulesUiController.h"
#include "ui/shelter/ShelterEvents.h"
#include "ui/shelter/ShelterHudController.h"

namespace ui {

void ShelterUiController::Describe(engine::TypeBuilder<ShelterUiController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ShelterUiController::_view);
  t.Field("_shelterHudController", &ShelterUiController::_shelterHudController);
  t.Field("_modulesUiController", &ShelterUiController::_modulesUiController);
  t.Field("_sharedControllers", &ShelterUiController::_sharedControllers);
  t.Field("_globalMapFakeController", &ShelterUiController::_globalMapFakeController);
  t.Field("_transitionController", &ShelterUiController::_transitionController);
}

void ShelterUiController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _eventManager = &scope.Get<core::EventManager>();
  _lightingManager = &scope.Get<battle::ILightingManager>();
  _questGuidelineManager = &scope.Get<QuestGuidelineManager>();
  _questManager = &scope.Get<battle::ClientMetaQuestManager>();
}

SharedControllers& ShelterUiController::SharedControllers() const {
  return *_sharedControllers.Get();
}

void ShelterUiController::SetGlobalMapManager(GlobalMapFakeManager& globalMapFakeManager) {
  _globalMapFakeManager = &globalMapFakeManager;
  globalMapFakeManager.SetExternalUiController(*_globalMapFakeController.Get());
}

void ShelterUiController::Initialize(const meta::Account& account,
                                     const items::ItemsOperationContext::IDataProvider& dataProvider) {
  ShelterHudController& hud = *_shelterHudController.Get();
  ModulesUiController& modules = *_modulesUiController.Get();
  _questGuidelineManager->InitializeFrom(_questManager->GetQuestInfo());
  hud.Initialize(account);
  hud.SetVisible(true);
  modules.InitializeFrom(dataProvider);
  _eventManager->Subscribe<EnterShelterModuleEventArgs>(
      [&hud, &modules](const auto& eventArgs) {
        modules.EnterShelterModule(eventArgs.TabData);
        hud.SetVisible(!modules.IsVisible());
      },
      this);
  _eventManager->Subscribe<meta::OpenUrlButtonScriptingEventArgsArgs>(
      [](const auto& eventArgs) { engine::OpenAddress(eventArgs.Url); }, this);
  _eventManager->Subscribe<ExitShelterModuleEventArgs>([&hud](const auto&) { hud.SetVisible(true); }, this);
  _globalMapFakeController.Get()->SetHealthDataProvider(dataProvider);
  _eventManager->Subscribe<GlobalMapOpenedEventArgs>([this](const auto&) { OpenGlobalMap(); }, this);
  _eventManager->Subscribe<GlobalMapClosedEventArgs>([this](const auto&) { SetGlobalMapVisible(false); }, this);
}

// --- The global map

void ShelterUiController::OpenGlobalMap() {
  _globalMapFakeManager.Get()->InitializationTask().Then(*this, [this](const engine::Task<>& initialization) {
    initialization.Result();  // throws what went wrong
    SetGlobalMapVisible(true);
  });
}

void ShelterUiController::SetGlobalMapVisible(bool value) {
  GlobalMapFakeManager& map = *_globalMapFakeManager.Get();
  TransitionController& transition = *_transitionController.Get();
  if (transition.IsVisible() || value == map.IsVisible() || (!value && !map.CanBecomeInvisible())) return;
  auto& uiManager = *Object().FindAbove<UiManager>();
  _transitionLock = InputLock(&uiManager);
  transition.FadeIn([this, value, &map, &transition] {
    if (auto* lighting = _lightingManager->GetLightingRoot()) lighting->Object().SetActive(!value);
    if (value) map.ResetCameraPosition();
    map.SetVisible(value);
    _shelterHudController.Get()->SetVisible(!value);
    transition.FadeOut([this] { _transitionLock = {}; });
  });
  uiManager.ShowModalWithFade(transition, 0);
}

void ShelterUiController::Shutdown() {
  if (!_eventManager) return;
  _eventManager->UnsubscribeByKey(this);
  _shelterHudController.Get()->Shutdown();
  _modulesUiController.Get()->Shutdown();
  _sharedControllers.Get()->Shutdown();
}

}  // namespace ui
