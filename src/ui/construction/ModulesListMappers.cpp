/*
 * Turns module foundations into the view data of the build list. Grouping comes first and creates
 * an entry for each module level under its account level; the mapper for account levels then fills
 * a group and attaches the shared module mapper, which fills the entries with icon, name, state
 * and new recipes. An entry's state combines the player's account level with the module's building
 * progress, and can be refreshed without rebuilding the entry.
 */
#include "ui/construction/ModulesListMappers.h"

#include <algorithm>

#include "core/time/DateTimeUtils.h"
#include "meta/lobby/LobbyCraftManager.h"
#include "meta/lobby/ShelterModulesManager.h"

namespace ui {

// --- Groups by account level

void ListModulesByAccountLevel(const meta::IShelterModuleFoundationDataRepository::Rows& modules,
                               decltype(ModulesLevelsListViewData::LevelsList)& levelsList) {
  // Finds the group by binary search and inserts a missing one at the position found, which keeps
  // the list sorted for the next search. With groups 1 and 5, account level 3 stops at 5 and is
  // inserted at index 1. A list passed in with groups already in it must be sorted too.
  const auto groupOf = [&levelsList](int32_t accountLevel) -> ModulesLevelUnlockViewData& {
    const auto& groups = levelsList.GetAll();
    const auto next = std::ranges::lower_bound(groups, accountLevel, {}, [](const auto& group) { return group.Data; });
    if (next != groups.end() && next->Data == accountLevel) return *next->View;
    return levelsList.Add(static_cast<int32_t>(next - groups.begin()), accountLevel);
  };
  for (const auto& module : modules) {
    int32_t accountLevel = 1;
    for (int32_t level = 1; level <= module->GetMaxLevel(); ++level) {
      // The running maximum carries over from lower levels: requirements of 1, 4 and 2 put the
      // module's levels into the groups 1, 4 and 4. Each level up to the maximum must have
      // requirements.
      accountLevel = std::max(accountLevel, module->GetBuildRequirementsFor(level)->MinAccountLevel);
      groupOf(accountLevel).Modules.Add({module->Id, level});
    }
  }
}

void BuildModuleLevelMapper::InitializeFrom(const int32_t& level, ModulesLevelUnlockViewData& view) {
  view.AccountLevel.OnNext(level);
  view.Available.OnNext(_accountChecker.IsLevelReached(level));
  view.Modules.AddController(_moduleMapper);
}

void BuildModuleLevelMapper::Clear(ModulesLevelUnlockViewData& view) {
  view.Modules.Clear();
  view.Available.OnNext(false);
  view.AccountLevel.OnNext(0);
}

// --- ModuleInListMapper

ModuleInListMapper::ModuleInListMapper(const Services& services, int32_t maxItemsCount)
    : _services(services),
      _maxItemsCount(maxItemsCount),
      _itemMapper(std::make_shared<ItemTemplateInfoController>(services.UiItemsManager, services.PhotoStudio)) {}

void ModuleInListMapper::InitializeFrom(const meta::ModuleLeveledId& moduleId, ModuleInListViewData& view) {
  const meta::ShelterModuleFoundationData* foundation = _services.Repository.TryGetData(moduleId.FoundationId);
  if (!foundation) return;
  view.Icon.OnNext({foundation->IconAtlasName, foundation->IconSpriteName});
  view.Name.OnNext({foundation->LocalizedName, moduleId.Level});
  RefreshLockedState(moduleId, view);

  std::vector<core::UniqueId> newItems;
  // One more item than the view shows is requested, just to learn whether there are more. With a
  // maximum of 5, a sixth item sets hasMore and is then cut off.
  _services.CraftInfoProvider.GetUnlockedCraftItems(moduleId.FoundationId, moduleId.Level, newItems,
                                                    _maxItemsCount + 1);
  const bool hasMore = std::cmp_greater(newItems.size(), _maxItemsCount);
  if (hasMore) newItems.resize(static_cast<size_t>(_maxItemsCount));
  view.NewItems.AddController(_itemMapper);
  view.NewItems.InitializeFrom(newItems);
  view.MoreThanMaxItems.OnNext(hasMore);
}

void ModuleInListMapper::Clear(ModuleInListViewData& view) {
  view.NewItems.Clear();
}

void ModuleInListMapper::RefreshLockedState(const meta::ModuleLeveledId& moduleId, ModuleInListViewData& view) const {
  const meta::ShelterModuleFoundationData* foundation = _services.Repository.TryGetData(moduleId.FoundationId);
  const auto* module = _services.ModuleProvider.TryGetShelterModuleComponent(moduleId.FoundationId);
  if (!foundation || !module) return;
  // Takes the highest account level of this and all lower levels, the same rule as in the
  // grouping, so an entry unlocks together with its group. Levels without requirements are
  // skipped.
  int32_t unlockLevel = 0;
  for (int32_t level = 1; level <= moduleId.Level; ++level)
    if (const auto* requirement = foundation->GetBuildRequirementsFor(level))
      unlockLevel = std::max(unlockLevel, requirement->MinAccountLevel);
  const bool isReached = _services.AccountChecker.IsLevelReached(unlockLevel);
  // The account level comes first: below it the entry is Locked, whatever the module's progress.
  // GetBuildState uses the module's component directly and relies on the check above.
  const ModuleState state = isReached ? GetBuildState(moduleId) : ModuleState::Locked;
  if (state == ModuleState::Building) {
    // The ready time can be read here because GetBuildState returns Building only when it is set.
    // The time is published before the state, so whoever reacts to Building finds the current
    // time.
    const engine::Duration timeLeft = *module->WillBeReadyAtUtc - core::DateTimeUtils::UtcNow();
    const auto* requirement = foundation->GetBuildRequirementsFor(moduleId.Level);
    view.BuildTime.OnNext({static_cast<float>(timeLeft.Seconds()),
                           requirement ? _services.ModuleProvider.GetBuildDuration(*requirement) : 0});
  }
  view.State.OnNext(state);
}

ModuleInListMapper::ModuleState ModuleInListMapper::GetBuildState(const meta::ModuleLeveledId& moduleId) const {
  const meta::ShelterModulesManager& modules = _services.ModuleProvider;
  const auto& module = *modules.TryGetShelterModuleComponent(moduleId.FoundationId);
  const bool isBuilding = module.Status == items::ShelterModuleStatus::Building && module.WillBeReadyAtUtc;
  // Only the level after the current one can be under construction. With current level 2 being
  // upgraded, level 3 is Building, 1 and 2 are Built, and 4 is Locked.
  if (isBuilding && moduleId.Level == module.CurrentLevel + 1) return ModuleState::Building;
  if (module.CurrentLevel >= moduleId.Level) return ModuleState::Built;
  if (module.CurrentLevel + 1 < moduleId.Level) return ModuleState::Locked;  // the level before must be built first
  // Only the next level gets this far. It counts as ready if the build can start now, or if the
  // player can send all the resources for it.
  const bool canProceed = modules.CanStartBuild(moduleId.FoundationId, moduleId.Level) ||
                          modules.CanSendAllResourcesToModule(moduleId.FoundationId, moduleId.Level);
  return canProceed ? ModuleState::ReadyToBuild : ModuleState::Locked;
}

}  // namespace ui
