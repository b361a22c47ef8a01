#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>

#include "items/model/ItemTemplatesRepository.h"
#include "meta/account/Account.h"
#include "meta/account/AccountDto.h"
#include "meta/experience/IExperienceCalculator.h"
#include "meta/skills/SkillData.h"

namespace meta {

// How the meta side makes accounts and lets them advance.
namespace AccountManagerUtils {

// What is stored of an account.
struct StoredAccount {
  core::UniqueId AccountId;
  std::string Nickname;
  engine::UtcTime NextPossibleNicknameChangeAtUtc;
  ExperienceData Experience;
  AccountSkillsData Skills;
  items::AccountCounters Counters;
};

// Brings it up to today's design data. Nothing, and an Error in the log, when that has no authenticator chip.
std::optional<AccountDto> GetAccountDto(const StoredAccount& account, const IExperienceCalculator& experienceCalculator,
                                        const items::IItemTemplatesRepository& itemTemplatesRepository);
// Null when there is no DTO. The provider has to outlive the account.
std::unique_ptr<Account> InitializeAccount(const StoredAccount& account,
                                           const IExperienceCalculator& experienceCalculator,
                                           const items::IItemTemplatesRepository& itemTemplatesRepository,
                                           items::IAccountItemsProvider& accountItemsProvider);

// Adds what was earned, with the skill points of new levels.
UpdateExperienceResult UpdateExperience(int32_t increaseExperiencePoints, Account& account,
                                        const IExperienceCalculator& experienceCalculator,
                                        const std::vector<SkillExperienceEarned>& skillExperienceEarned);

// Raises skills for skill points, one after the other, or lowers them and gives the points back. All or nothing: no
// result, and an Error in the log, when one of them is refused.
std::optional<SkillsDto> SkillLevelIncrease(std::span<const SkillLevelIncreaseDto> skillLevelIncreaseList,
                                            Account& account, const ISkillDataRepository& skillDataRepository);

}  // namespace AccountManagerUtils
}  // namespace meta
