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

// A player's account: who it is, how far it has come, and where its items are. The same class on the client, the battle
// server and the meta side. It keeps values and refuses those that can't be; the rules of the meta game are elsewhere.
//
// The items aren't the account's own: whoever gives it a provider of items keeps that, and what it leads to, until the
// account has another or is gone.
class Account final : public items::IAccount, public items::IAccountChecker {
 public:
  Account();
  Account(const Account&) = delete;
  Account& operator=(const Account&) = delete;

  // What this account is linked to.
  core::ExternalLoginProvider ExternalLoginProvider = core::ExternalLoginProvider::None;

  // Told of new experience. May be null.
  void SetEventPublished(core::IEventPublisher* eventPublisher) { _eventPublisher = eventPublisher; }

  // Takes all of it over, unchecked. Without counters, the account's own are cleared.
  void InitializeFrom(const ExperienceDto& experienceDto, SkillsDto skillsDto,
                      items::IAccountItemsProvider& itemsProvider, const items::AccountCounters* accountCounters);

  // --- Who it is

  const core::UniqueId& GetId() const override { return _accountId; }
  void SetAccountId(const core::UniqueId& accountId) { _accountId = accountId; }
  const std::string& GetNickname() const { return _nickname; }
  void SetNickname(std::string nickname) { _nickname = std::move(nickname); }
  engine::UtcTime GetNextPossibleNicknameChangeAtUtc() const { return _nextPossibleNicknameChangeAtUtc; }
  void SetNextPossibleNicknameChangeAtUtc(engine::UtcTime time) { _nextPossibleNicknameChangeAtUtc = time; }
  // The template of the chip that the player's character wears, and leaves behind.
  const core::UniqueId& GetAuthChipTemplateId() const { return _authChipTemplateId; }
  void SetAuthChipTemplateId(const core::UniqueId& templateId) { _authChipTemplateId = templateId; }
  const core::UniqueId& GetCharacterTemplateId() const override;

  // --- How far it has come

  const items::AccountCounters& GetCounters() const override { return _counters; }
  items::AccountCounters& Counters() { return _counters; }

  int32_t GetLevel() const override { return _experience.Level; }
  bool IsLevelReached(int32_t accountLevel) const override { return GetLevel() >= accountLevel; }
  const ExperienceDto& GetExperience() const { return _experience; }
  const ExperienceDto& GetOldExperience() const { return _oldExperience; }  // before the last update
  // Levels are never lost. False, and an Error in the log, for what can't be.
  bool UpdateExperience(const ExperienceDto& newExperience);

  const SkillsDto& GetSkills() const { return _skills; }
  int16_t GetSkillPointsCount() const { return _skills.SkillPointsCount; }
  bool HasUpdatePoint() const { return GetSkillPointsCount() > 0; }
  // After something was earned: false, and an Error in the log, when there would be fewer points.
  bool UpdateSkills(SkillsDto newSkills);
  // After points were spent: false, and an Error in the log, unless there are fewer points.
  bool UpgradeSkill(SkillsDto newSkills);
  void MetaForceUpdateSkills(SkillsDto updatedSkills) { _skills = std::move(updatedSkills); }

  // --- Its items

  items::Equipment* GetEquipment() const override;
  items::IItemsContainer* GetInventory() const override { return _inventory; }
  const core::UniqueId& GetInventoryId() const override { return _inventoryId; }  // kept when there is none any more
  items::IAccountItemsProvider& GetItemsProvider() const override;
  // Changes the equipment and how items are found; the inventory stays.
  void SetItemsProvider(items::IAccountItemsProvider& itemsProvider) { _itemsProvider = &itemsProvider; }
  void RemoveEquipment() { _itemsProvider = nullptr; }
  void GatherAccountItems(std::vector<items::Item*>& items) const;

  // --- Its money, which lies in the inventory

  // All stacks, in the order in which they are spent. Good until the next call.
  const std::vector<items::Item*>& GetCurrencies() const;
  // An entry for each currency, also for those that the account has none of.
  items::PriceDto GetCurrenciesAsPriceDto() const;
  bool CanDecreaseCurrencies(const items::PriceDto& price) const;
  // Pays. What became of the stacks, or nothing, and nothing changed, when that is impossible. With `revert` it can
  // also be taken back later.
  std::optional<items::AccountUtils::Payment> TryDecreaseCurrencies(const items::PriceDto& price,
                                                                    core::RevertStack* revert = nullptr);

  // Spares the walk through the inventory as long as nothing changes there. Who enables this has both handlers called
  // for the events of their names.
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
  mutable std::vector<items::ItemPtr> _cachedItems;  // the same: what is used up stays until the event has arrived
};

}  // namespace meta
