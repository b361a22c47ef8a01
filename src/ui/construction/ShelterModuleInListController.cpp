/*
 * Fills one entry of a module list and keeps its changing part up to date. InitializeFrom sets
 * what stays fixed, such as name, icon and click handler, and then calls UpdateCurrentState, which
 * can be called again later to refresh the state, timer and power switch from the modules manager.
 */
#include "ui/construction/ShelterModuleInListController.h"

#include "core/time/DateTimeUtils.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/lobby/ShelterModulesManager.h"

namespace ui {

void ShelterModuleInListController::Describe(engine::TypeBuilder<ShelterModuleInListController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ShelterModuleInListController::_view);
  t.Field("_modulePowerController", &ShelterModuleInListController::_modulePowerController);
}

void ShelterModuleInListController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_shelterModulesManager);
}

void ShelterModuleInListController::InitializeFrom(
    const items::Item& shelterModule, std::function<void(const core::UniqueId& foundationId)> onClickCallback,
    bool showPowerSwitch, ModulePowerController::OnToggleClick onPowerSwitchCallback) {
  const auto* module = shelterModule.GetComponent<items::ShelterModuleComponent>();
  const auto* foundation =
      module ? _shelterModulesManager->TryGetShelterModuleFoundation(module->ShelterModuleFoundationId) : nullptr;
  // An item without a module component, or with an unknown foundation, leaves the entry as it was.
  if (!foundation) return;
  _modulePowerController->InitializeFrom(shelterModule, showPowerSwitch, std::move(onPowerSwitchCallback));
  ShelterModuleInListView& view = View();
  view.ModuleId = shelterModule.Id();
  view.ModuleFoundationId = foundation->Id;
  view.SetName(foundation->LocalizedName, module->CurrentLevel);
  view.SetShortDescription(foundation->LocalizedShortDescription);
  view.SetIcon(foundation->IconAtlasName, foundation->IconSpriteName);
  // The id is captured by value, so the handler doesn't depend on the foundation data staying
  // alive.
  view.SetOnClickHandler([foundationId = foundation->Id, onClick = std::move(onClickCallback)] {
    if (onClick) onClick(foundationId);
  });
  view.SetGuidelineVisible(false);
  // Has to come before UpdateCurrentState, which hands _isSelected to the power controller.
  // Otherwise an entry that is filled again would pass on its old selection.
  SetSelected(false);
  UpdateCurrentState();
}

void ShelterModuleInListController::SetSelected(bool isSelected) {
  _isSelected = isSelected;
  View().SetSelected(isSelected);
}

void ShelterModuleInListController::UpdateCurrentState() const {
  using ModuleState = ShelterModuleInListView::ModuleState;
  const auto* module = _shelterModulesManager->TryGetShelterModuleComponentByItemId(ModuleId());
  if (!module) return;
  const bool canBeBuilt = _shelterModulesManager->CanStartBuild(*module);
  const bool isBuilding = module->Status == items::ShelterModuleStatus::Building;
  const bool isAvailable = module->IsModuleBuilt() && !isBuilding;
  // Later assignments win: building beats normal, which beats the first two. A built module that
  // can be upgraded is thus Normal, and only SetCanBeUpgraded tells of the upgrade. Once the
  // upgrade runs, it is BuildingInProgress and no longer available to the power controller.
  ModuleState state = canBeBuilt ? ModuleState::CanBeBuild : ModuleState::Locked;
  if (isAvailable) state = ModuleState::Normal;
  if (isBuilding) state = ModuleState::BuildingInProgress;
  // Stays 0 unless a build with a known ready time is running.
  double timeLeft = 0;
  if (isBuilding && module->WillBeReadyAtUtc)
    timeLeft = (*module->WillBeReadyAtUtc - core::DateTimeUtils::UtcNow()).Seconds();

  ShelterModuleInListView& view = View();
  view.SetNextLevel(module->CurrentLevel + 1);
  view.SetCanBeUpgraded(canBeBuilt);
  view.SetMaxLevelReached(_shelterModulesManager->IsMaxLevelReached(*module));
  view.SetModuleState(state);
  view.SetTimer(static_cast<float>(timeLeft));
  _modulePowerController->UpdateCurrentState(isAvailable, _isSelected);
}

}  // namespace ui
