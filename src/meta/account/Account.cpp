/*
 * Keeps the state of one player account: experience, skills, counters and access to its items and
 * money. InitializeFrom connects the account to its items provider and may be called again with
 * new data. Updates of experience and skills are checked first, and a rejected one returns false
 * and changes nothing. The list of currency items is cached; the two event handlers at the end
 * mark it stale, and GetCurrencies rebuilds it on the next request.
 */
#include "meta/account/Account.h"

#include "core/events/EventBus.h"
#include "core/events/GameEvents.h"
#include "core/values/MathUtils.h"
#include "engine/log/Log.h"
#include "engine/types/EnumInfo.h"
#include "items/components/EconomicComponents.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "meta/account/AccountEvents.h"
#include "meta/skills/SkillUtils.h"

namespace meta {

static const engine::Logger kLog = engine::Logger::Get("Account");

// Ids of item templates.
static const core::UniqueId _defaultAuthChipTemplateId =
    core::UniqueId::Parse("1c380fe3-77e4-41d2-840e-b34c49455bde").value();
static const core::UniqueId _characterTemplateId =
    core::UniqueId::Parse("b4149a55-0e3a-4349-9486-2fc327726860").value();

// Before InitializeFrom the account already has the default chip and default skills, but no items
// provider, so the item getters have to cope without one.
Account::Account() : _authChipTemplateId(_defaultAuthChipTemplateId), _skills(SkillUtils::GetDefaultSkillsDto()) {}

void Account::InitializeFrom(const ExperienceDto& experienceDto, SkillsDto skillsDto,
                             items::IAccountItemsProvider& itemsProvider,
                             const items::AccountCounters* accountCounters) {
  // Without counters the old ones are cleared, so that nothing is left from an earlier
  // initialization.
  if (accountCounters) {
    _counters.InitializeFrom(*accountCounters);
  } else {
    _counters.Clear();
  }
  _experience = experienceDto;
  _skills = std::move(skillsDto);
  // Only the address is kept, so the provider must live as long as the account uses it.
  _itemsProvider = &itemsProvider;
  _inventory = itemsProvider.Inventory();
  if (_inventory) _inventoryId = _inventory->OwnerId();
  // The cached list may still point to the items of the previous inventory.
  _isCurrenciesCacheFresh = false;
}

const core::UniqueId& Account::GetCharacterTemplateId() const {
  return _characterTemplateId;
}

// --- Experience and skills

bool Account::UpdateExperience(const ExperienceDto& newExperience) {
  if (newExperience.Level < 0 || newExperience.ExperiencePoints < 0 || newExperience.NextLevelExperienceGoal < 0) {
    kLog.Error("New experience data can't be negative. New experience: {NewExperience}", newExperience);
    return false;
  }
  // Only the level is compared with the current state: going from level 5 to 4 is refused, while
  // staying at 5 is fine.
  if (newExperience.Level < _experience.Level) {
    kLog.Error(
        "New level can't be less than existing. Current experience: {CurrentExperience}. New experience: "
        "{NewExperience}",
        _experience, newExperience);
    return false;
  }
  // Reaching the goal exactly is allowed: 100 points of 100 pass, 101 are refused.
  if (newExperience.ExperiencePoints > newExperience.NextLevelExperienceGoal) {
    kLog.Error("New experience points can't be greater than next level goal. New experience: {NewExperience}",
               newExperience);
    return false;
  }
  // Stores the new values and keeps the former ones in a single step. This happens before the
  // event, so that its handlers already see the new state.
  _oldExperience = std::exchange(_experience, newExperience);
  if (_eventPublisher) _eventPublisher->Publish(AccountExperienceChangedEventArgs());
  return true;
}

bool Account::UpdateSkills(SkillsDto newSkills) {
  if (newSkills.Skills.empty()) {
    kLog.Error("New skills level can't be null or empty.");
    return false;
  }
  // An equal count is accepted here. With 3 points now, this method takes 3 or more, while
  // UpgradeSkill takes only fewer than 3.
  if (newSkills.SkillPointsCount < GetSkillPointsCount()) {
    kLog.Error(
        "New skill pointe count can't be less than existing. Current: {CurrentSkillPoints}. New experience: "
        "{NewSkillPoints}",
        GetSkillPointsCount(), newSkills.SkillPointsCount);
    return false;
  }
  _skills = std::move(newSkills);
  return true;
}

bool Account::UpgradeSkill(SkillsDto newSkills) {
  if (newSkills.Skills.empty()) {
    kLog.Error("New skills level can't be null or empty.");
    return false;
  }
  if (newSkills.SkillPointsCount >= GetSkillPointsCount()) {
    kLog.Error("Upgrading a skill has to cost points. Current: {CurrentSkillPoints}. New: {NewSkillPoints}",
               GetSkillPointsCount(), newSkills.SkillPointsCount);
    return false;
  }
  _skills = std::move(newSkills);
  return true;
}

// --- Items and money

items::Equipment* Account::GetEquipment() const {
  return _itemsProvider ? _itemsProvider->Equipment() : nullptr;
}

items::IAccountItemsProvider& Account::GetItemsProvider() const {
  // Callers get a null object instead of a null pointer, unlike in GetEquipment, whose result has
  // to be tested.
  return _itemsProvider ? *_itemsProvider : items::IAccountItemsProvider::Null();
}

void Account::GatherAccountItems(std::vector<items::Item*>& items) const {
  if (_itemsProvider) _itemsProvider->GatherItems(items, true);
}

// The returned reference is to the cache itself, so the next rebuild changes its contents. Callers
// that need a lasting list have to copy it.
const std::vector<items::Item*>& Account::GetCurrencies() const {
  if (_currenciesCacheEnabled && _isCurrenciesCacheFresh) return _currenciesCache;
  _currenciesCache = items::AccountUtils::GetCurrencies(*this);
  _cachedItems.clear();
  // The cache holds raw pointers. These shared owners keep the items alive for as long as the
  // pointers are in use.
  for (items::Item* item : _currenciesCache) _cachedItems.push_back(item->shared_from_this());
  // Without an inventory the result isn't marked as fresh, so the next call tries again.
  _isCurrenciesCacheFresh = _inventory != nullptr;
  return _currenciesCache;
}

items::PriceDto Account::GetCurrenciesAsPriceDto() const {
  items::PriceDto balance;
  // One entry for each value of CurrencyType, with the value as index. Currencies that the account
  // doesn't have keep a default entry.
  balance.Items.resize(engine::TypeOf<items::CurrencyType>().Enum()->Entries().size());
  for (const items::Item* item : GetCurrencies()) {
    const auto type = static_cast<size_t>(item->GetComponent<items::CurrencyComponent>()->Type());
    // Skips types beyond the list. A negative value becomes a huge size_t in the cast and is
    // skipped as well.
    if (type >= balance.Items.size()) continue;
    items::ItemAsResource& entry = balance.Items[type];
    entry.ItemTemplateId = item->TemplateId();
    // Several stacks of one currency are added up. The sum is made in 64 bits and then limited:
    // 2147483000 + 1000 would overflow an int32_t, so the entry stays at 2147483647.
    entry.Count = core::MathUtils::Saturate<int32_t>(int64_t{entry.Count} + items::ItemUtils::GetQuantity(*item));
  }
  return balance;
}

bool Account::CanDecreaseCurrencies(const items::PriceDto& price) const {
  return items::AccountUtils::CanDecreaseCurrencies(GetCurrencies(), price);
}

std::optional<items::AccountUtils::Payment> Account::TryDecreaseCurrencies(const items::PriceDto& price,
                                                                           core::RevertStack* revert) {
  return items::AccountUtils::TryDecreaseCurrencies(GetCurrencies(), price, revert);
}

void Account::HandleContainerChanged(const items::ContainerChangedEventArgs& eventArgs) {
  if (!_inventory || !_currenciesCacheEnabled) return;
  // The change counts if the container is the inventory itself or an item found in it. Other
  // containers leave the cache as it is.
  if (eventArgs.ContainerItemId != _inventoryId && !_inventory->FindItem(eventArgs.ContainerItemId, true)) return;
  // Has to come before the event, since a handler may ask for the balance at once and would
  // otherwise get the old list.
  _isCurrenciesCacheFresh = false;
  // Screens with the balance can't tell whether a container belongs to the account.
  if (_eventPublisher) _eventPublisher->Publish(core::AccountBalanceChangedEventArgs());
}

// Only sets the flag and publishes nothing, so the event sent by HandleContainerChanged can arrive
// here without starting a loop.
void Account::HandleAccountBalanceChanged(const core::AccountBalanceChangedEventArgs&) {
  if (_currenciesCacheEnabled) _isCurrenciesCacheFresh = false;
}

}  // namespace meta
