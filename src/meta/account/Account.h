#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/prefs/AccountPreferences.h"
#include "engine/base/Time.h"
#include "items/account/AccountCounters.h"
#include "items/account/AccountUtils.h"
#include "items/account/IAccount.h"
#include "items/resources/UnlockRequirement.h"
#include "meta/experience/ExperienceDto.h"
#include "meta/skills/SkillsDto.h"

namespace core {
class AccountBalanceChangedEventArgs;
class IEventPublisher;
}  // namespace core

namespace items {
class ContainerChangedEventArgs;
}

namespace meta {

// A player's account: its name, its progress, and access to its items. The client, the battle server and the meta
// server use the same class. It refuses impossible values; the rules of the meta game are in other classes.
//
// The account doesn't own its items: the provider of items, and the items that it finds, have to stay until the account
// gets another provider or is destroyed.
class Account final : public items::IAccount, public items::IAccountChecker {
 public:
  Account();
  Account(const Account&) = delete;
  Account& operator=(const Account&) = delete;

  // The login provider to which this account is linked.
  core::ExternalLoginProvider ExternalLoginProvider = core::ExternalLoginProvider::None;

  // Gets events for new experience and for changes of the money. May be null.
  void SetEventPublished(core::IEventPublisher* eventPublisher) { _eventPublisher = eventPublisher; }

  // Replaces all values, without checks. Without `accountCounters`, the account's own counters are cleared.
  void InitializeFrom(const ExperienceDto& experienceDto, SkillsDto skillsDto,
                      items::IAccountItemsProvider& itemsProvider, const items::AccountCounters* accountCounters);

  // --- Identity

  const core::UniqueId& GetId() const override { return _accountId; }
  void SetAccountId(const core::UniqueId& accountId) { _accountId = accountId; }
  const std::string& GetNickname() const { return _nickname; }
  void SetNickname(std::string nickname) { _nickname = std::move(nickname); }
  engine::UtcTime GetNextPossibleNicknameChangeAtUtc() const { return _nextPossibleNicknameChangeAtUtc; }
  void SetNextPossibleNicknameChangeAtUtc(engine::UtcTime time) { _nextPossibleNicknameChangeAtUtc = time; }
  // The template of the authenticator chip, which the player's character wears, and leaves behind when it dies.
  const core::UniqueId& GetAuthChipTemplateId() const { return _authChipTemplateId; }
  void SetAuthChipTemplateId(const core::UniqueId& templateId) { _authChipTemplateId = templateId; }
  const core::UniqueId& GetCharacterTemplateId() const override;

  // --- Progress

  const items::AccountCounters& GetCounters() const override { return _counters; }
  items::AccountCounters& Counters() { return _counters; }

  int32_t GetLevel() const override { return _experience.Level; }
  bool IsLevelReached(int32_t accountLevel) const override { return GetLevel() >= accountLevel; }
  const ExperienceDto& GetExperience() const { return _experience; }
  const ExperienceDto& GetOldExperience() const { return _oldExperience; }  // before the last update
  // False, with an error in the log, for impossible values: levels never sink.
  bool UpdateExperience(const ExperienceDto& newExperience);

  const SkillsDto& GetSkills() const { return _skills; }
  int16_t GetSkillPointsCount() const { return _skills.SkillPointsCount; }
  bool HasUpdatePoint() const { return GetSkillPointsCount() > 0; }
  // For earned skill points: false, with an error in the log, when there would be fewer points than before.
  bool UpdateSkills(SkillsDto newSkills);
  // For spent skill points: false, with an error in the log, unless there are fewer points than before.
  bool UpgradeSkill(SkillsDto newSkills);
  void MetaForceUpdateSkills(SkillsDto updatedSkills) { _skills = std::move(updatedSkills); }

  // --- Items

  items::Equipment* GetEquipment() const override;
  items::IItemsContainer* GetInventory() const override { return _inventory; }
  const core::UniqueId& GetInventoryId() const override { return _inventoryId; }  // stays when the inventory is gone
  items::IAccountItemsProvider& GetItemsProvider() const override;
  // Replaces the equipment and the way to find items, but not the inventory.
  void SetItemsProvider(items::IAccountItemsProvider& itemsProvider) { _itemsProvider = &itemsProvider; }
  void RemoveEquipment() { _itemsProvider = nullptr; }
  void GatherAccountItems(std::vector<items::Item*>& items) const;

  // --- Currencies, which are items in the inventory

  // All stacks of currencies, in the order in which they are spent. Valid until the next call.
  const std::vector<items::Item*>& GetCurrencies() const;
  // Has an entry for every currency, also with amount 0.
  items::PriceDto GetCurrenciesAsPriceDto() const;
  bool CanDecreaseCurrencies(const items::PriceDto& price) const;
  // Pays the price. Returns the changes of the stacks, or nothing, without any change, if the account can't pay. With
  // `revert`, the payment can be undone later.
  std::optional<items::AccountUtils::Payment> TryDecreaseCurrencies(const items::PriceDto& price,
                                                                    core::RevertStack* revert = nullptr);

  // With true, the account remembers its stacks of currencies while the inventory doesn't change. The caller then has
  // to pass the events to the two handlers below.
  void EnableCurrenciesCache(bool value) { _currenciesCacheEnabled = value; }
  void HandleContainerChanged(const items::ContainerChangedEventArgs& eventArgs);
  void HandleAccountBalanceChanged(const core::AccountBalanceChangedEventArgs& eventArgs);

 private:
  items::IAccountItemsProvider* _itemsProvider = nullptr;
  items::AccountCounters _counters;
  core::UniqueId _accountId;
  core::UniqueId _inventoryId;
  std::string _nickname;
  engine::UtcTime _nextPossibleNicknameChangeAtUtc;
  core::UniqueId _authChipTemplateId;
  core::IEventPublisher* _eventPublisher = nullptr;
  items::IItemsContainer* _inventory = nullptr;
  ExperienceDto _experience;
  ExperienceDto _oldExperience;
  SkillsDto _skills;

  bool _currenciesCacheEnabled = false;
  mutable bool _isCurrenciesCacheFresh = false;
  mutable std::vector<items::Item*> _currenciesCache;
  mutable std::vector<items::ItemPtr> _cachedItems;  // keeps those items alive until their removal was announced
};

}  // namespace meta
