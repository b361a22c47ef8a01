#include "ui/shelter/ShelterUiController.h"

#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "ui/controllers/SharedControllers.h"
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
}

void ShelterUiController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _eventManager = &scope.Get<core::EventManager>();
}

SharedControllers& ShelterUiController::SharedControllers() const {
  return *_sharedControllers.Get();
}

void ShelterUiController::Initialize(const meta::Account& account,
                                     const items::ItemsOperationContext::IDataProvider& dataProvider) {
  ShelterHudController& hud = *_shelterHudController.Get();
  ModulesUiController& modules = *_modulesUiController.Get();
  hud.Initialize(account);
  hud.SetVisible(true);
  modules.InitializeFrom(dataProvider);
  _eventManager->Subscribe<EnterShelterModuleEventArgs>(
      [&hud, &modules](const auto& eventArgs) {
        modules.EnterShelterModule(eventArgs.TabData);
        hud.SetVisible(!modules.IsVisible());
      },
      this);
  _eventManager->Subscribe<ExitShelterModuleEventArgs>([&hud](const auto&) { hud.SetVisible(true); }, this);
}

void ShelterUiController::Shutdown() {
  if (!_eventManager) return;
  _eventManager->UnsubscribeByKey(this);
  _shelterHudController.Get()->Shutdown();
  _modulesUiController.Get()->Shutdown();
  _sharedControllers.Get()->Shutdown();
}

}  // namespace ui
