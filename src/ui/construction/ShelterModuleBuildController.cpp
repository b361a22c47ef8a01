/*
 * Shows one level of a module and lets the player pay for it and start its build. Choosing a
 * module and level raises a dirty flag; the next enable or update rebuilds the view from what the
 * modules manager holds at that moment. Sending items and starting a build run as tasks on the
 * manager and raise the flag again, so the view follows the manager's state. InitializeFrom has to
 * come before items can be sent, as it supplies the inventory and the item picker.
 */
#include "ui/construction/ShelterModuleBuildController.h"

#include <algorithm>

#include "core/events/EventManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/resources/ItemAsResourceUtils.h"
#include "meta/lobby/LobbyCraftManager.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/shelter/ShelterEvents.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"
#include "ui/items/screens/dragging/MultipleItemsSelectionController.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/screens/InputLock.h"
#include "ui/screens/ScreenOperation.h"
#include "ui/screens/UiManager.h"

namespace ui {

using items::ShelterModuleStatus;

static const engine::Logger kLog = engine::Logger::Get("ShelterModuleBuildController");

void ShelterModuleBuildController::Describe(engine::TypeBuilder<ShelterModuleBuildController>& t) {
  using Self = ShelterModuleBuildController;
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &Self::_view);
  t.Field("_notMeetRequirementsMessage", &Self::_notMeetRequirementsMessage);
  t.Field("_notEnoughResources", &Self::_notEnoughResources);
}

void ShelterModuleBuildController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_uiManager, _shelterModulesManager, _craftManager, _uiItemsManager, _eventManager);
}

void ShelterModuleBuildController::InitializeFrom(const items::IAccountItemsProvider& itemsProvider,
                                                  MultipleItemsSelectionController& multipleItemsSelectionController,
                                                  IItemSelectionController& itemSelectionController) {
  _itemsProvider = &itemsProvider;
  _multipleItemsSelectionController = &multipleItemsSelectionController;
  View().InitializeFrom(&itemSelectionController);
  // The key ties the handler to UnsubscribeByKey in Shutdown. Events for other modules, or with a
  // status other than Ready, are ignored, as are those that arrive before a module is set.
  _eventManager->Subscribe<meta::ShelterModuleUpgradeEventArgs>(
      [this](const meta::ShelterModuleUpgradeEventArgs& upgrade) {
        if (_shelterModuleFoundationData && upgrade.ShelterModuleFoundationId == _shelterModuleFoundationData->Id &&
            upgrade.Status == ShelterModuleStatus::Ready && _closeCallback)
          _closeCallback();
      },
      this);
}

void ShelterModuleBuildController::Shutdown() {
  _eventManager->UnsubscribeByKey(this);
  // From here on FindModule returns null, so a later rebuild changes nothing.
  _shelterModuleFoundationData = nullptr;
  _itemsProvider = nullptr;
}

// --- Showing the module

void ShelterModuleBuildController::SetModuleFoundationData(const meta::ShelterModuleFoundationData& foundationData,
                                                           int32_t level) {
  _shelterModuleFoundationData = &foundationData;
  _level = level;
  SetDirty();
}

bool ShelterModuleBuildController::UpdateViewIfDirty() {
  // The flag is cleared before the rebuild, so a SetDirty during SetupModuleView is kept for the
  // next update. True only means that a rebuild was tried: without a module, the view stays as it
  // was.
  if (!std::exchange(_isDirty, false)) return false;
  SetupModuleView();
  return true;
}

const items::ShelterModuleComponent* ShelterModuleBuildController::FindModule() const {
  if (!_shelterModuleFoundationData) return nullptr;
  return _shelterModulesManager->TryGetShelterModuleComponent(_shelterModuleFoundationData->Id);
}

std::vector<items::Item*> ShelterModuleBuildController::GatherInventoryItems() const {
  std::vector<items::Item*> items;
  if (_itemsProvider) _itemsProvider->GatherItems(items, true);
  return items;
}

void ShelterModuleBuildController::SetupModuleView() {
  const items::ShelterModuleComponent* module = FindModule();
  if (!module) return;
  ShelterModuleBuildView& view = View();
  view.SetDescription(_shelterModuleFoundationData->GetUpgradeDescriptionFor(_level));
  UpdateCloseButtonVisibility();
  const ModuleState state = GetState(*module);
  view.SetState(state);
  SetupBuildButton(state);
  // A level may have no build requirements. Then the duration, countdown and requirements stay
  // untouched, while the recipes are still updated.
  if (const auto* requirement = _shelterModuleFoundationData->GetBuildRequirementsFor(_level)) {
    view.SetDuration(_shelterModulesManager->GetBuildDuration(*requirement));
    if (state == ModuleState::BuildingInProgress) SetupCountdown(*module, *requirement);
    SetupModuleBuildRequirements(*requirement, *module);
  }
  SetupNewRecipes();
}

// The order of the checks matters: a module with the status Building is handled first, whatever
// level is shown. For a module at level 2, level 3 passes through both manager checks: failing the
// one without items gives NotMeetRequirements, failing only the full one gives NotEnoughResources.
// Level 4 gives NotMeetRequirements at once.
ShelterModuleBuildController::ModuleState ShelterModuleBuildController::GetState(
    const items::ShelterModuleComponent& module) const {
  // BuildingInProgress is only returned when the ready time is set. SetupCountdown relies on this
  // when it dereferences that time.
  if (module.Status == ShelterModuleStatus::Building)
    return module.WillBeReadyAtUtc ? ModuleState::BuildingInProgress : ModuleState::CanBeBuild;
  if (module.CurrentLevel == _level) return ModuleState::MaxLevelReached;
  if (module.CurrentLevel > _level) return ModuleState::CanBeBuild;
  // Only the next level can be built. The player can look at later ones.
  if (_level != module.CurrentLevel + 1 || !_shelterModulesManager->CanStartBuildNoItemsCheck(module))
    return ModuleState::NotMeetRequirements;
  return _shelterModulesManager->CanStartBuild(module) ? ModuleState::CanBeBuild : ModuleState::NotEnoughResources;
}

// Each call replaces both handlers of the button, so the empty argument removes what an earlier
// state had set. The messages can be captured by reference because they are members.
void ShelterModuleBuildController::SetupBuildButton(ModuleState state) {
  const auto tell = [this](const engine::LocalizedString& message) {
    return [this, &message] { _uiManager->ShowMessageBox(message); };
  };
  if (state == ModuleState::NotMeetRequirements)
    View().InitializeBuildButton(tell(_notMeetRequirementsMessage), {});
  else if (state == ModuleState::NotEnoughResources)
    View().InitializeBuildButton(tell(_notEnoughResources), {});
  else
    View().InitializeBuildButton({}, [this] { return StartBuild(); });
}

void ShelterModuleBuildController::SetupCountdown(const items::ShelterModuleComponent& module,
                                                  const meta::ShelterModuleBuildRequirement& requirement) {
  // Both times are UTC. For a build of 600 seconds that is ready in 150, the view gets 600 and
  // 150. The value isn't clamped, so it is negative if the time has passed while the status is
  // still Building.
  const engine::Duration timeLeft = *module.WillBeReadyAtUtc - core::DateTimeUtils::UtcNow();
  View().SetBuildingTime(_shelterModulesManager->GetBuildDuration(requirement), static_cast<float>(timeLeft.Seconds()));
}

void ShelterModuleBuildController::SetupModuleBuildRequirements(const meta::ShelterModuleBuildRequirement& requirement,
                                                                const items::ShelterModuleComponent& module) {
  items::UnlockRequirement unlockRequirement = requirement.GetUnlockRequirement();
  // This changes a local copy. If RequiredItems is empty, the items from GetUnlockRequirement
  // stay.
  if (!requirement.RequiredItems.empty()) unlockRequirement.Items = requirement.RequiredItems;
  const items::UnlockRequirementChecker checker = _shelterModulesManager->GetUnlockRequirementChecker();
  const std::vector<items::Item*> inventoryItems = GatherInventoryItems();
  UnlockRequirementController::Sending sending;
  sending.ItemDataProvider = [this](const core::UniqueId& id) { return _uiItemsManager->GetTemplateAsItem(id); };
  // Only tells whether the inventory holds such an item at all; the amount isn't compared.
  sending.ItemsChecker = [&inventoryItems](const items::ItemAsResource& required) {
    return std::ranges::any_of(inventoryItems,
                               [&](const items::Item* item) { return item->TemplateId() == required.ItemTemplateId; });
  };
  // Once a build has begun, the module no longer stores which resources were sent: all of them were.
  const bool isNextLevel = _level == module.CurrentLevel + 1;
  const bool isPaid = isNextLevel && module.Status == ShelterModuleStatus::Building;
  // For a module at level 1 that is being built, level 2 reports the full required counts, while
  // level 3 still reports what GetSentResourceCount returns.
  sending.ItemsCountChecker = [&requirement, &module, isPaid](const core::UniqueId& id) {
    return isPaid ? std::ranges::find(requirement.RequiredItems, id, &items::ItemAsResource::ItemTemplateId)->Count
                  : module.GetSentResourceCount(id);
  };
  // Sending is limited to the next level because OnSendButtonClick asks for the resources of
  // CurrentLevel + 1, not of _level.
  sending.CanSendResources = isNextLevel && !isPaid && checker.CheckAccountLevel(unlockRequirement);
  sending.SendResourcesCallback = [this] { OnSendButtonClick(); };
  View().SetRequirements(unlockRequirement, checker, sending);
}

void ShelterModuleBuildController::SetupNewRecipes() {
  std::vector<core::UniqueId> recipes;
  _craftManager->GetUnlockedCraftItems(_shelterModuleFoundationData->Id, _level, recipes, 0);
  View().SetNewRecipes(recipes, [this](const core::UniqueId& id) { return _uiItemsManager->GetTemplateAsItem(id); });
}

// --- The close button

void ShelterModuleBuildController::SetOnCloseButtonClickCallback(std::function<void()> callback) {
  // Copied before the move below, since the upgrade handler in InitializeFrom needs the callback
  // as well.
  _closeCallback = callback;
  View().SetOnCloseButtonClickCallback(std::move(callback));
}

void ShelterModuleBuildController::HideCloseButtonWhenBuilding(bool value) {
  _hideCloseButtonWhenBuilding = value;
  UpdateCloseButtonVisibility();
}

void ShelterModuleBuildController::CloseButtonAlwaysVisible(bool value) {
  _closeButtonAlwaysVisible = value;
  UpdateCloseButtonVisibility();
}

// _closeButtonAlwaysVisible wins over everything else. Otherwise the module has to exist and be
// built, and with the hide option on, a built module that is being upgraded has no button. The
// setters call this directly, so they take effect without a rebuild.
void ShelterModuleBuildController::UpdateCloseButtonVisibility() {
  const items::ShelterModuleComponent* module = FindModule();
  const bool isHiddenByBuilding = _hideCloseButtonWhenBuilding && module &&
                                  module->Status == ShelterModuleStatus::Building && module->WillBeReadyAtUtc;
  View().SetCloseButtonVisible(_closeButtonAlwaysVisible || (module && module->IsModuleBuilt() && !isHiddenByBuilding));
}

// --- Player actions

void ShelterModuleBuildController::OnSendButtonClick() {
  const items::ShelterModuleComponent* module = FindModule();
  if (!module) return;
  const std::vector<items::ItemAsResource> required =
      _shelterModulesManager->GetRequiredResourcesForModule(_shelterModuleFoundationData->Id, module->CurrentLevel + 1);
  if (required.empty()) return;
  std::vector<items::Item*> compatibleItems;
  items::ItemAsResourceUtils::FindCompatibleItems(GatherInventoryItems(), required, compatibleItems);
  if (compatibleItems.empty()) return kLog.Warn("No items in filter. Please check that before showing Start button");
  MultipleItemsSelectionController& picker = *_multipleItemsSelectionController;
  // AllowPartial accepts less than the full amount, so a level can be paid for in several rounds.
  picker.InitializeFromResources(compatibleItems, required, MultipleItemsSelectionController::Selection::AllowPartial);
  picker.SetAsyncOnConfirmClick(
      [this](std::vector<core::UniqueId> selectedItems) { return SendResources(std::move(selectedItems)); });
  picker.Open();
}

engine::Task<> ShelterModuleBuildController::SendResources(std::vector<core::UniqueId> selectedItems) {
  // Looked up again, as things may have changed while the picker was open. The manager call below
  // takes the id of the module's item, not the foundation id.
  const items::Item* module =
      _shelterModulesManager->TryGetShelterModuleByFoundationId(_shelterModuleFoundationData->Id);
  if (module) {
    auto operation = _shelterModulesManager->SendResourcesToModule(module->Id(), std::move(selectedItems));
    co_await ExecuteForScreen(*_uiManager, std::move(operation));
  }
  // Comes after the wait, so the picker isn't hidden before the transfer has ended. It is also
  // hidden if the module wasn't found.
  _multipleItemsSelectionController->SetVisible(false);
  SetDirty();
}

engine::Task<> ShelterModuleBuildController::StartBuild() {
  // Lives in the coroutine's frame, so it is held across the wait and until the task ends.
  const InputLock lock(_uiManager);
  const bool isStarted = co_await _shelterModulesManager->StartBuildShelterModule(_shelterModuleFoundationData->Id);
  // Done on failure too, as the state may have changed since the button was set up.
  SetDirty();
  if (!isStarted) _uiManager->ShowMessageBox(_notEnoughResources);
}

}  // namespace ui
