// The part of ShelterModulesManager that answers questions about modules.
#include <algorithm>

#include "core/time/DateTimeUtils.h"
#include "items/attributes/IAttributeHost.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/resources/ItemAsResourceUtils.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/shelter/ShelterModuleBuildManagerUtils.h"
#include "meta/shelter/ShelterModuleChecker.h"
#include "meta/shelter/ShelterModuleUtils.h"

namespace meta {

using core::UniqueId;
using items::Item;
using items::ShelterModuleStatus;

// --- Modules

const ShelterModuleFoundationData* ShelterModulesManager::TryGetShelterModuleFoundation(
    const UniqueId& foundationId) const {
  return _services.ShelterModuleFoundationDataRepository.TryGetData(foundationId);
}

// Without an account context the result is an enumerable over no container, so callers need no
// check of their own.
items::ItemsEnumerable ShelterModulesManager::GetAllShelterModules() const {
  return _accountContext ? _accountContext->GetShelterModules() : items::ItemsEnumerable(nullptr, false);
}

Item* ShelterModulesManager::TryGetShelterModuleByFoundationId(const UniqueId& foundationId) const {
  return _accountContext ? _accountContext->GetShelterModule(foundationId) : nullptr;
}

// Null when there is no account context, no such module, or no such component on it. The component
// belongs to the module's item.
ShelterModulesManager::Component* ShelterModulesManager::TryGetShelterModuleComponent(
    const UniqueId& foundationId) const {
  Item* module = TryGetShelterModuleByFoundationId(foundationId);
  return module ? module->GetComponent<Component>() : nullptr;
}

// Takes the id of the item, not of the foundation, and searches the items manager, so it needs no
// account context.
ShelterModulesManager::Component* ShelterModulesManager::TryGetShelterModuleComponentByItemId(
    const UniqueId& moduleItemId) const {
  Item* module = _services.ItemsManager.Find(moduleItemId);
  return module ? module->GetComponent<Component>() : nullptr;
}

// The requirement is that of the next level. It can be null, and the two checks below treat that
// differently.
const ShelterModuleBuildRequirement* ShelterModulesManager::GetShelterModuleBuildRequirement(
    const Component& module) const {
  return ShelterModuleUtils::GetNextLevel(module, _services.ShelterModuleFoundationDataRepository);
}

// The account's attributes enter into the duration. Without an account context the plain value of
// the requirement is used.
float ShelterModulesManager::GetBuildDuration(const ShelterModuleBuildRequirement& requirement) const {
  return _accountContext
             ? ShelterModuleBuildManagerUtils::GetBuildDuration(requirement, _accountContext->GetAttributeHost())
             : static_cast<float>(requirement.BuildDuration);
}

bool ShelterModulesManager::IsModuleBuilt(const UniqueId& foundationId) const {
  const Component* module = TryGetShelterModuleComponent(foundationId);
  return module && module->IsModuleBuilt();
}

// A module at the top level counts only while it is Ready. If the foundation is unknown, the
// answer is false. With a maximum of 3, level 3 gives true and level 2 false.
bool ShelterModulesManager::IsMaxLevelReached(const Component& module) const {
  const ShelterModuleFoundationData* foundation = TryGetShelterModuleFoundation(module.ShelterModuleFoundationId);
  return module.Status == ShelterModuleStatus::Ready && foundation && module.CurrentLevel >= foundation->GetMaxLevel();
}

bool ShelterModulesManager::IsShelterModuleBuilt(const items::BuiltLeveledShelterModule& required) const {
  return IsShelterModuleBuilt(required, ShelterModuleStatus::Ready);
}

bool ShelterModulesManager::IsShelterModuleBuilt(const items::BuiltLeveledShelterModule& required,
                                                 ShelterModuleStatus status) const {
  // The order matters: IsModuleBuilt is true only with an account context, so the dereference
  // after it can't meet null.
  return IsModuleBuilt(required.ShelterModuleFoundationId) &&
         ShelterModuleChecker(*_accountContext).IsShelterModuleBuilt(required, status);
}

// --- Actions that are possible now

bool ShelterModulesManager::CheckRequiredItems(const Component& module) const {
  // Without a next level there is nothing to store, so this gives true. CanStartBuild still
  // refuses, because CheckUnlockRequirement gives false in that case.
  const ShelterModuleBuildRequirement* requirement = GetShelterModuleBuildRequirement(module);
  return !requirement || module.HasEnoughStored(requirement->RequiredItems);
}

// No next level means nothing to unlock, hence false. This is what stops a build at the top level.
bool ShelterModulesManager::CheckUnlockRequirement(const Component& module) const {
  const ShelterModuleBuildRequirement* requirement = GetShelterModuleBuildRequirement(module);
  return requirement && GetUnlockRequirementChecker().CheckAll(requirement->GetUnlockRequirement());
}

// A module without a ready time passes the first test, as does one whose time has come: with
// 12:00:00 it passes from exactly 12:00:00 on. After that, status, unlock requirement and stored
// items all have to fit.
bool ShelterModulesManager::CanStartBuild(const Component& module) const {
  return (!module.WillBeReadyAtUtc || *module.WillBeReadyAtUtc <= core::DateTimeUtils::UtcNow()) &&
         CanStartBuildNoItemsCheck(module) && CheckRequiredItems(module);
}

bool ShelterModulesManager::CanStartBuild(const UniqueId& foundationId) const {
  const Component* module = TryGetShelterModuleComponent(foundationId);
  return module && CanStartBuild(*module);
}

bool ShelterModulesManager::CanStartBuild(const UniqueId& foundationId, int32_t level) const {
  const Component* module = TryGetShelterModuleComponent(foundationId);
  // Levels can't be skipped: at level 2 only a question about level 3 can give true.
  return module && level == module->CurrentLevel + 1 && CanStartBuild(*module);
}

bool ShelterModulesManager::CanStartAnyBuild(std::span<const UniqueId> foundationIds) const {
  // One buildable module is enough. An empty list gives false.
  return std::ranges::any_of(foundationIds, [this](const UniqueId& id) { return CanStartBuild(id); });
}

// Leaves out the stored items and the ready time, so it can be true where CanStartBuild is false.
bool ShelterModulesManager::CanStartBuildNoItemsCheck(const Component& module) const {
  return module.Status == ShelterModuleStatus::Ready && CheckUnlockRequirement(module);
}

// Tells whether sending makes sense now. It needs _account to be set and ignores the unlock
// requirement, which CanSendAllResourcesToModule adds.
bool ShelterModulesManager::CanSendResourcesToModule(const Component& module,
                                                     const ShelterModuleBuildRequirement& requirement) const {
  // A building module takes nothing, and one that has everything stored needs nothing more, so
  // both give false.
  if (!_account->IsLevelReached(requirement.MinAccountLevel) || module.Status == ShelterModuleStatus::Building ||
      module.HasEnoughStored(requirement.RequiredItems))
    return false;
  std::vector<Item*> accountItems;
  _account->GetItemsProvider().GatherItems(accountItems, true);
  // Each resource has to be covered, by the module or by the player's items. If wood is stored and
  // nails are in the inventory, the answer is true; if the nails are in neither, it is false.
  return std::ranges::all_of(requirement.RequiredItems, [&](const items::ItemAsResource& resource) {
    return module.HasEnoughStored(resource) ||
           items::ItemAsResourceUtils::DoesInventoryContainRequiredResource(resource, accountItems);
  });
}

bool ShelterModulesManager::CanSendAllResourcesToModule(const UniqueId& foundationId) const {
  const Component* module = TryGetShelterModuleComponent(foundationId);
  // Asks about the next level: a module at level 2 is checked against the requirement for level 3.
  return module && CanSendAllResourcesToModule(foundationId, module->CurrentLevel + 1);
}

// The caller chooses the level, which isn't compared with the module's current one. An unknown
// module, foundation or level gives false.
bool ShelterModulesManager::CanSendAllResourcesToModule(const UniqueId& foundationId, int32_t level) const {
  const Component* module = TryGetShelterModuleComponent(foundationId);
  const ShelterModuleFoundationData* foundation = TryGetShelterModuleFoundation(foundationId);
  const ShelterModuleBuildRequirement* requirement = foundation ? foundation->GetBuildRequirementsFor(level) : nullptr;
  return module && requirement && CanSendResourcesToModule(*module, *requirement) &&
         GetUnlockRequirementChecker().CheckAll(requirement->GetUnlockRequirement());
}

bool ShelterModulesManager::CanSendResourcesToModules(std::span<const UniqueId> foundationIds) const {
  // True as soon as one of the modules can be supplied, not only when all can. An empty list gives
  // false.
  return std::ranges::any_of(foundationIds, [this](const UniqueId& id) { return CanSendAllResourcesToModule(id); });
}

// --- Blocks of the shelter's screen

bool ShelterModulesManager::IsBlockBuilt(const ShelterBlockData& block) const {
  // A single built module makes the whole block count as built; a block without modules never
  // does.
  return std::ranges::any_of(block.ModulesData, [this](const ShelterBlockData::ModuleData& module) {
    return IsModuleBuilt(module.ModuleFoundationId);
  });
}

// A module outside every block counts as not special.
bool ShelterModulesManager::IsSpecialBlockType(const UniqueId& foundationId) const {
  const ShelterBlockData* block = _services.ShelterBlockDataRepository.TryGetDataByFoundationId(foundationId);
  return block && block->SpecialBlockType != ShelterBlockData::BlockType::None;
}

// Unlike NotificationUtils::GetTabDataForBlockData, this depends on the state of the block. While
// none of its modules is built, it leads to the Craft tab with the header for unbuilt blocks;
// afterwards to the block's own tab and header. The module ids are the same in both cases.
std::optional<TabData> ShelterModulesManager::GetTabDataFromModuleId(const UniqueId& foundationId) const {
  const ShelterBlockData* block = _services.ShelterBlockDataRepository.TryGetDataByFoundationId(foundationId);
  if (!block) return std::nullopt;
  const bool isBuilt = IsBlockBuilt(*block);
  return TabData{.BlockHeader = isBuilt ? block->PanelHeader : block->PanelHeaderNotBuilt,
                 .TabName = isBuilt ? block->LinkedTab : ShelterTabId::Craft,
                 .ModuleUniqueIds = block->GetModuleUniqueIds()};
}

// Searches the map of this manager, not the repository used above, so an id can be known to one
// and not the other. Null when the map lacks it.
const IShelterBlock* ShelterModulesManager::GetBlockFromModuleId(const UniqueId& foundationId) const {
  const auto found = _shelterBlockMap.find(foundationId);
  return found == _shelterBlockMap.end() ? nullptr : found->second;
}

}  // namespace meta
