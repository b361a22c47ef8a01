/*
 * Carries out the operations on an account that don't depend on ticks: it checks recipes against
 * unlock items, keeps the craft benches, merges data from the meta server and builds DTOs. The
 * account, shelter, notifications and pricelists are reached through references in `_parts`, so
 * changes here are seen by everyone who shares those objects. The context itself holds the benches
 * and a cached account item. That item and the shelter's modules form the list against which
 * recipes are checked, and the result decides whether an idle bench is locked. Account and shelter
 * therefore have to be filled before the benches are initialized.
 */
#include "meta/account/AccountContext.h"

#include <algorithm>

#include "core/time/DateTimeUtils.h"
#include "engine/base/Clock.h"
#include "engine/log/Log.h"
#include "items/components/ShelterComponents.h"
#include "items/data/GameplayConstantsData.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"
#include "meta/account/Account.h"
#include "meta/account/AccountCountersResetNotification.h"
#include "meta/account/AccountDto.h"
#include "meta/account/AccountItem.h"
#include "meta/attributes/AttributeHostRefresher.h"
#include "meta/equipment/EquipmentManagerUtils.h"
#include "meta/experience/IExperienceCalculator.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/availability/QuestAvailabilityChecker.h"
#include "meta/shelter/ShelterModuleUtils.h"
#include "meta/state/AccountQuests.h"
#include "meta/state/AccountShop.h"

namespace meta {

static const engine::Logger kLog = engine::Logger::Get("AccountContext");

// Except for the function that makes requirement checkers, the parts are references, so the move
// copies no account data. `_repositories` is a reference to the caller's struct, not a copy of it.
AccountContext::AccountContext(Parts parts, const Repositories& repositories,
                               const IExperienceCalculator& experienceCalculator, Options options)
    : ShopTemplateRepositoryUpdatedAtUtc(core::DateTimeUtils::UtcNow()),
      _repositories(repositories),
      _parts(std::move(parts)),
      _experienceCalculator(experienceCalculator),
      _options(options) {}

const core::UniqueId& AccountContext::GetAccountId() const {
  return Account().GetId();
}

items::IItemsContainer* AccountContext::GetInventoryContainer() const {
  return Account().GetInventory();
}

const items::RepairSettingsData& AccountContext::GetRepairSettingsData() const {
  return _repositories.GameplayConstants.GetData().RepairSettings;
}

void AccountContext::RefreshAttributeHost() {
  _repositories.AttributeHostRefresher.RefreshAttributeHost(*this);
}

QuestAvailabilityChecker AccountContext::GetQuestAvailabilityChecker() {
  return {*this, _options.DisableTutorialQuests, _options.AlwaysAvailableQuests};
}

// Contexts that don't override this change nothing and report no changed modules.
std::vector<items::ItemWithContainerDto> AccountContext::ApplyBoostBuildingCheat(std::span<const core::UniqueId>,
                                                                                 float) {
  return {};
}

UpdateExperienceResult AccountContext::ApplyLevelUpCheat() {
  return {};
}

// An empty list is stored as absent, so readers need to test only whether there is a value.
void AccountContext::SetMoveItemsToInventoryAfterSessionIds(std::optional<std::vector<core::UniqueId>> ids) {
  if (ids && ids->empty()) ids.reset();
  _moveItemsToInventoryAfterSessionIds = std::move(ids);
}

// --- Items for unlock requirements

items::ItemPtr AccountContext::CreateAccountItem() {
  items::ItemPtr item = CreateFakeAccountItem(_repositories.GameplayConstants.GetData(), ItemsManager(), Account(),
                                              QuestManagerUtils::GetAccountQuestsAndRefresh(*this), GetAttributeHost());
  // The failure is only logged and null is returned. The methods below leave a null item out of
  // their lists, and new callers have to test for it too.
  if (!item) kLog.Error("Can't create acount-item for pricelist");
  return item;
}

// The optional tells "not tried yet" from "tried and failed". A failure stores a null pointer in
// it, so later calls return null at once instead of trying again and logging the error each time.
// The cache keeps the item, so don't hold the raw pointer beyond the cache's reset.
items::Item* AccountContext::GetOrCreateAccountItemCachedOneFrameMightHaveConsequencesOrNot() {
  if (!_accountItem) _accountItem = CreateAccountItem();
  return _accountItem->get();
}

// Bypasses the cached account item, so the check sees the account as it is now. `Items` has only
// raw pointers, and the new account item is owned by the returned struct: keep the struct while
// the list is in use. Without equipment, the list has just the account item and the modules.
AccountContext::UnlockItems AccountContext::GetAccountItemsForUnlockRequirementsCheck() {
  UnlockItems unlockItems{.AccountItem = CreateAccountItem()};
  if (unlockItems.AccountItem) unlockItems.Items.push_back(unlockItems.AccountItem.get());
  GatherShelterModules(unlockItems.Items);
  if (const items::Equipment* equipment = Account().GetItemsProvider().Equipment())
    equipment->GatherItems(unlockItems.Items, true);
  return unlockItems;
}

void AccountContext::GatherItems(std::vector<items::Item*>& items, bool recursively) const {
  Account().GetItemsProvider().GatherItems(items, recursively);
}

// --- Shelter modules

items::ItemsEnumerable AccountContext::GetShelterModules() const {
  return {Shelter().Container(), false};
}

// Searches all modules and takes the first match; items without the component are skipped. The
// result points to the item in the shelter, not to a copy.
items::Item* AccountContext::GetShelterModule(const core::UniqueId& shelterModuleFoundationId) const {
  for (items::Item& module : GetShelterModules()) {
    const auto* component = module.GetComponent<items::ShelterModuleComponent>();
    if (component && component->ShelterModuleFoundationId == shelterModuleFoundationId) return &module;
  }
  return nullptr;
}

void AccountContext::UpdateShelterModule(const core::UniqueId& oldModuleId, items::Item& newModule) {
  ShelterModuleUtils::UpdateShelterModule(oldModuleId, newModule, Shelter());
}

// --- Craft benches

void AccountContext::InitializeCraftBenches(std::span<const CraftBenchData> stored) {
  // The recipes decide which benches exist. With recipes A, B and C and stored data for B and X, B
  // is restored, A and C get new benches with the recipe's id as their own, and X is dropped.
  _craftBenches.clear();
  for (const auto& recipe : _repositories.CraftRecipes.GetAllData()) {
    const auto known = std::ranges::find(stored, recipe->Id, &CraftBenchData::CraftRecipeDataId);
    _craftBenches.push_back(known == stored.end() ? CraftBenchDto{.Id = recipe->Id, .CraftRecipeDataId = recipe->Id}
                                                  : known->CreateDto());
  }
  // Has to come after the loop: new benches have no computed status yet, and for restored idle
  // ones the requirements may be met differently now.
  UpdateLockedStatusForAllBenches();
}

// Idle benches can be left out, since InitializeCraftBenches makes them again from the recipes and
// computes their status.
std::vector<CraftBenchData> AccountContext::GetCraftBenchesData() const {
  std::vector<CraftBenchData> data;
  for (const CraftBenchDto& bench : _craftBenches)
    if (!bench.IsIdle()) data.push_back(CraftBenchData::CreateFrom(bench));
  return data;
}

void AccountContext::UpdateCraftBenches(std::span<const CraftBenchDto> benches) {
  for (const CraftBenchDto& bench : benches) UpdateCraftBench(bench);
}

// Benches are matched by recipe, not by their own id. A known bench only takes over the status
// data, while an unknown one is added whole.
void AccountContext::UpdateCraftBench(const CraftBenchDto& bench) {
  const auto known = std::ranges::find(_craftBenches, bench.CraftRecipeDataId, &CraftBenchDto::CraftRecipeDataId);
  if (known == _craftBenches.end()) {
    _craftBenches.push_back(bench);
  } else {
    known->UpdateStatusFrom(bench);
  }
}

// If the account item is missing, the modules are still returned, so recipes are then checked
// against the modules alone.
std::vector<items::Item*> AccountContext::GetCraftUnlockItems() {
  std::vector<items::Item*> unlockItems = GetShelterModules().ToList();
  if (items::Item* accountItem = GetOrCreateAccountItemCachedOneFrameMightHaveConsequencesOrNot()) {
    unlockItems.push_back(accountItem);
  } else {
    kLog.Error("Can't get account item");
  }
  return unlockItems;
}

void AccountContext::UpdateLockedStatusForAllBenches() {
  // Gathered once for all benches, because building the list for each bench would repeat the same
  // work.
  const std::vector<items::Item*> unlockItems = GetCraftUnlockItems();
  for (CraftBenchDto& bench : _craftBenches) {
    const CraftRecipeData* recipe = _repositories.CraftRecipes.TryGetData(bench.CraftRecipeDataId);
    // A bench whose recipe is unknown counts as not unlocked. The bool always fills the optional
    // parameter, so UpdateLockedStatus doesn't check the recipe a second time.
    bench.Status = UpdateLockedStatus(bench, recipe && recipe->IsUnlocked(unlockItems));
  }
}

// Only computes the status; the caller has to store it. A bench that isn't idle keeps its status,
// so a craft in progress is never locked. For an idle bench, true gives ReadyForCraft and false
// gives Locked.
CraftBenchStatus AccountContext::UpdateLockedStatus(const CraftBenchDto& bench,
                                                    std::optional<bool> hasEnoughNonItemResources) {
  if (!bench.IsIdle()) return bench.Status;
  // Tests whether a result was passed, not whether it is true: a passed false skips this block and
  // leads to Locked.
  if (!hasEnoughNonItemResources) {
    const CraftRecipeData* recipe = _repositories.CraftRecipes.TryGetData(bench.CraftRecipeDataId);
    hasEnoughNonItemResources = recipe && HasEnoughNonItemResourcesExpensive(*recipe);
  }
  return *hasEnoughNonItemResources ? CraftBenchStatus::ReadyForCraft : CraftBenchStatus::Locked;
}

// A recipe without a requirement is answered before the list of unlock items is built.
bool AccountContext::HasEnoughNonItemResourcesExpensive(const CraftRecipeData& recipe) {
  return !recipe.UnlockRequirement || recipe.IsUnlocked(GetCraftUnlockItems());
}

// The result at index i belongs to the recipe at index i. The pointers must not be null.
std::vector<bool> AccountContext::HasEnoughNonItemResourcesBatchedExpensive(
    std::span<const CraftRecipeData* const> recipes) {
  const std::vector<items::Item*> unlockItems = GetCraftUnlockItems();
  std::vector<bool> results;
  for (const CraftRecipeData* recipe : recipes) results.push_back(recipe->IsUnlocked(unlockItems));
  return results;
}

// --- Shops

AccountPricelist* AccountContext::GetPricelistData(const core::UniqueId& pricelistId) const {
  // The result points into the vector of pricelists, so adding a pricelist may invalidate it.
  const auto pricelist = std::ranges::find(_parts.Pricelists, pricelistId, &AccountPricelist::Id);
  return pricelist == _parts.Pricelists.end() ? nullptr : &*pricelist;
}

// Doesn't look for an existing pricelist with this id. Call GetPricelistData first, since it would
// find only the first of two equal ids. The new element may move the others in memory, so pointers
// and references obtained earlier must not be used afterwards.
AccountPricelist& AccountContext::CreatePricelist(const core::UniqueId& pricelistId) {
  return _parts.Pricelists.emplace_back(AccountPricelist{.Id = pricelistId});
}

// --- Notifications

void AccountContext::AddNotification(const Notification& notification) {
  ResetCountersOf(notification);
  _parts.Notifications.AddNotification(notification);
}

// Acts only on notifications whose data is an AccountCountersResetNotification; others leave the
// counters alone.
void AccountContext::ResetCountersOf(const Notification& notification) {
  if (const auto* reset = engine::As<AccountCountersResetNotification>(notification.Data.get()))
    ResetCounters(reset->CountersToReset);
}

void AccountContext::ResetCounters(const std::optional<std::vector<items::CounterType>>& counters) {
  if (!counters) return;
  for (const items::CounterType counter : *counters) Account().Counters().Reset(counter);
}

// Merges by id: known notifications are overwritten in place, new ones are appended, and stored
// ones that aren't mentioned stay.
void AccountContext::UpdateNotifications(const AccountNotifications& notifications,
                                         std::span<const core::UniqueId> removedNotifications) {
  std::vector<Notification>& stored = _parts.Notifications.Notifications;
  for (const Notification& notification : notifications.Notifications) {
    const auto known = std::ranges::find(stored, notification.Id, &Notification::Id);
    if (known == stored.end()) {
      stored.push_back(notification);
    } else {
      *known = notification;
    }
  }
  // Comes last, so that a notification in both lists is covered too; an overwrite after this step
  // could undo it.
  MarkNotificationsAsRead(removedNotifications);
}

// --- DTOs

AccountDto AccountContext::GetAccountDto() const {
  // The type needs its namespace here, because inside the class `Account` is the name of the
  // method.
  const meta::Account& account = Account();
  AccountDto dto{.ExperienceDto = account.GetExperience(),
                 .SkillsDto = account.GetSkills(),
                 .Nickname = account.GetNickname(),
                 .NextPossibleNicknameChangeAtUtc = account.GetNextPossibleNicknameChangeAtUtc(),
                 .AuthChipTemplateId = account.GetAuthChipTemplateId(),
                 .AccountId = account.GetId(),
                 .Counters = account.GetCounters(),
                 .ExternalLoginProvider = account.ExternalLoginProvider};
  // The DTO's field stays absent unless a wipe was requested, so it has to be created before its
  // members are set.
  if (PartialWipeRequested) {
    dto.PartialWipeRequested.emplace();
    dto.PartialWipeRequested->MessageBeforeWipe = PartialWipeRequested->MessageBeforeWipe;
    dto.PartialWipeRequested->EquipmentIgnoresPartialWipe = PartialWipeRequested->EquipmentIgnoresPartialWipe;
  }
  return dto;
}

items::InventoryDto AccountContext::GetInventoryDto() const {
  const items::IItemsContainer* inventory = GetInventoryContainer();
  if (!inventory) return {};
  // The DTO pairs the item that owns the container with the container's contents. An inventory
  // must have an owner, which is dereferenced without a test.
  return {items::ItemFactory::CreateDtoFrom(*inventory->Owner()),
          items::ItemsContainerFactory::CreateDtoFrom(*inventory)};
}

items::InventoryDto AccountContext::GetInventoryConfigurationUpdateDto() const {
  const items::IItemsContainer* inventory = GetInventoryContainer();
  if (!inventory) return {};
  return {items::ItemFactory::CreateDtoFrom(*inventory->Owner()),
          items::ItemsContainerFactory::CreateTopLevelOnlyDtoFrom(*inventory)};
}

items::ItemWithContainerDto AccountContext::GetShelterDto() const {
  return items::ItemFactory::CreateDtoWithContainerFrom(Shelter());
}

// Not a plain getter: it changes the equipment before describing it, so call it only where such
// changes are allowed.
items::EquipmentDto AccountContext::GetEquipmentDto(bool slotsOnly) {
  items::Equipment* equipment = Account().GetEquipment();
  if (!equipment) return {};
  const engine::UtcTime now = engine::UtcNow();
  for (const auto& [slotIndex, item] : equipment->GetEquippedItems()) {
    auto* base = item.GetComponent<items::BaseComponent>();
    if (!base || !base->IsParticipatingInContinuousOperation()) continue;
    const items::ContinuousOperationDto& mark = *base->ParticipateInOperation();
    // An operation that started at 12:00 and takes 10 minutes is over at exactly 12:10, when its
    // mark is removed. Before that, the mark stays and is part of the item's state.
    if (mark.StartDateTime + mark.ActionDuration <= now) base->SetParticipateInContinuousOperation(std::nullopt);
  }
  // Both restoring steps have to run before the DTO is made, or it would lack the restored items.
  EquipmentManagerUtils::RestoreMissingBodyParts(*this, *equipment);
  EquipmentManagerUtils::RestoreMissingRequiredItems(*this, *equipment, _repositories.DefaultEquipment);
  return slotsOnly ? items::EquipmentFactory::CreateSlotsOnlyDataDtoFrom(*equipment, items::ItemSlotAccess::ForOwner)
                   : items::EquipmentFactory::CreateDtoFrom(*equipment);
}

}  // namespace meta
