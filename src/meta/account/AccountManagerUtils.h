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

// How the meta server makes accounts and adds progress to them.
namespace AccountManagerUtils {

// The saved data of an account.
struct StoredAccount {
  core::UniqueId AccountId;
  std::string Nickname;
  engine::UtcTime NextPossibleNicknameChangeAtUtc;
  ExperienceData Experience;
  AccountSkillsData Skills;
  items::AccountCounters Counters;
};

// Applies the current design data. Nothing, with an error in the log, if that has no authenticator chip.
std::optional<AccountDto> GetAccountDto(const StoredAccount& account, const IExperienceCalculator& experienceCalculator,
                                        const items::IItemTemplatesRepository& itemTemplatesRepository);
// Null when GetAccountDto returns nothing. The provider of items has to outlive the account.
std::unique_ptr<Account> InitializeAccount(const StoredAccount& account,
                                           const IExperienceCalculator& experienceCalculator,
                                           const items::IItemTemplatesRepository& itemTemplatesRepository,
                                           items::IAccountItemsProvider& accountItemsProvider);

// Adds earned experience, and the skill points for new levels.
UpdateExperienceResult UpdateExperience(int32_t increaseExperiencePoints, Account& account,
                                        const IExperienceCalculator& experienceCalculator,
                                        const std::vector<SkillExperienceEarned>& skillExperienceEarned);

// Raises skills for skill points, one after the other, or lowers them and returns the points. If one change is refused,
// returns nothing, with an error in the log, and changes no skill.
std::optional<SkillsDto> SkillLevelIncrease(std::span<const SkillLevelIncreaseDto> skillLevelIncreaseList,
                                            Account& account, const ISkillDataRepository& skillDataRepository);

}  // namespace AccountManagerUtils
}  // namespace meta
