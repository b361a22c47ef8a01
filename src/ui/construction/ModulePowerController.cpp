/*
 * Drives the power switch of one shelter module. A tap is turned back at once and handed to the
 * owner's callback as a request, so the switch moves only when the module's own data has changed
 * and the owner asks for a refresh. The refresh finds the module's component by the id stored at
 * initialization, asks the operation processor whether connecting is possible, and picks the style
 * from both, so the controller has to be initialized before it.
 */
#include "ui/construction/ModulePowerController.h"

#include "engine/scope/Scope.h"
#include "engine/ui/Widgets.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/operations/ShelterModuleSwitchPowerGeneratorOperation.h"
#include "ui/controllers/ToggleControllers.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

void Describe(engine::TypeBuilder<ModulePowerView::PowerGeneratorViewState>& t) {
  using State = ModulePowerView::PowerGeneratorViewState;
  t.Value("Off", State::Off).Value("OffSelected", State::OffSelected);
  t.Value("On", State::On).Value("OnSelected", State::OnSelected);
  t.Value("Unavailable", State::Unavailable).Value("UnavailableSelected", State::UnavailableSelected);
}

void ModulePowerView::Describe(engine::TypeBuilder<ModulePowerView>& t) {
  t.Base<BaseView>();
  t.Field("_powerSwitcher", &ModulePowerView::_powerSwitcher);
  t.Field("_powerSwitcherStyleConfig", &ModulePowerView::_powerSwitcherStyleConfig);
}

void ModulePowerView::SetPowerSwitcherCallback(const core::UniqueId& moduleId, OnToggleClick callback) const {
  _powerSwitcher->SetOnValueChangeCallback([this, moduleId, callback = std::move(callback)](bool value) {
    // A tap that asks for on arrives as true, so the switch is put back to false before the
    // callback runs. The callback still gets the requested true.
    SetPowerSwitcherState(!value);
    if (callback) callback(moduleId, value);
  });
}

void ModulePowerView::SetPowerSwitcherVisible(bool visible) const {
  _powerSwitcher->SetVisible(visible);
}

void ModulePowerView::SetPowerSwitcherState(bool isOn) const {
  _powerSwitcher->SetValue(isOn, true);
}

void ModulePowerController::Describe(engine::TypeBuilder<ModulePowerController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ModulePowerController::_view);
}

void ModulePowerController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_shelterModulesManager, _itemsOperationProcessor);
}

void ModulePowerController::InitializeFrom(const items::Item& module, bool visible,
                                           OnToggleClick onPowerSwitchCallback) {
  _moduleId = module.Id();
  _visible = visible;
  View().SetPowerSwitcherCallback(_moduleId, std::move(onPowerSwitchCallback));
}

void ModulePowerController::UpdateCurrentState(bool moduleAvailable, bool highlighted) const {
  using State = ModulePowerView::PowerGeneratorViewState;
  const auto* module = _shelterModulesManager->TryGetShelterModuleComponentByItemId(_moduleId);
  // Without a component for the id, the switch keeps its last look and visibility.
  if (!module) return;
  const bool isConnected = module->IsPowerGeneratorConnected;
  // Built only to ask whether it could run; nothing here executes it.
  meta::ShelterModuleSwitchPowerGeneratorOperation connecting(_moduleId);
  const bool canConnect =
      !isConnected && module->IsPowerGeneratorCompatible() && _itemsOperationProcessor->CanExecute(connecting);
  // isConnected and canConnect exclude each other, so at most one of the lines below applies. A
  // module that is neither connected nor connectable, or that isn't available, stays Unavailable.
  State state = State::Unavailable;
  if (moduleAvailable && isConnected) state = State::On;
  if (moduleAvailable && canConnect) state = State::Off;
  View().SetPowerSwitcherVisible(_visible && module->IsPowerGeneratorCompatible());
  View().SetPowerSwitcherState(isConnected);
  // Each selected style is one above its plain one, as On = 2 becomes OnSelected = 3, so the enum
  // has to keep these pairs.
  View().SetViewState(static_cast<State>(static_cast<int32_t>(state) + (highlighted ? 1 : 0)));
}

}  // namespace ui
