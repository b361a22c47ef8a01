/*
 * Turns stored accounts into live ones and applies progress to them. Loading goes through
 * GetAccountDto, which recalculates level and skills, and InitializeAccount, which fills an
 * Account from the result. The two functions for progress each change a copy of the account's
 * skills and write it back whole at the end.
 */
#include "meta/account/AccountManagerUtils.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "meta/skills/SkillUtils.h"

namespace meta::AccountManagerUtils {

static const engine::Logger kLog = engine::Logger::Get("AccountManagerUtils");

// --- Creating accounts

std::optional<AccountDto> GetAccountDto(const StoredAccount& account, const IExperienceCalculator& experienceCalculator,
                                        const items::IItemTemplatesRepository& itemTemplatesRepository) {
  AccountDto dto;
  // Both calculations also fill a part of the DTO, so they are separate statements: joined by ||,
  // the second could be skipped and leave SkillsDto empty.
  const bool isLevelIncreased = experienceCalculator.CalculateCurrentExperience(account.Experience, dto.ExperienceDto);
  const bool areSkillsChanged =
      experienceCalculator.CalculateCurrentSkillsLevel(account.Skills, account.Experience, dto.SkillsDto);
  // Has to follow the calculation of SkillsDto, to which it adds the points. With a stored level
  // of 4 and a calculated level of 6, the points are those for going from 4 to 6.
  if (isLevelIncreased || areSkillsChanged)
    dto.SkillsDto.AddSkillPoints(
        experienceCalculator.CalculateSkillPointsEarned(account.Experience.Level, dto.ExperienceDto.Level));

  const auto& templates = itemTemplatesRepository.GetAllData();
  // Takes the first template with the chip component, so the order of the repository decides if
  // there are several.
  const auto chip = std::ranges::find_if(
      templates, [](const auto& row) { return row->template HasComponent<items::AuthenticatorChipComponent>(); });
  if (chip == templates.end()) {
    kLog.Error("Can't find authenticator chip template (Can't find item with chip component at repository)");
    return std::nullopt;
  }
  dto.AuthChipTemplateId = (*chip)->Id();
  dto.AccountId = account.AccountId;
  dto.Nickname = account.Nickname;
  dto.NextPossibleNicknameChangeAtUtc = account.NextPossibleNicknameChangeAtUtc;
  dto.Counters = account.Counters;
  // The session server ID, fuel count, wipe request and login provider keep their defaults, as the
  // stored account has none of them.
  return dto;
}

std::unique_ptr<Account> InitializeAccount(const StoredAccount& account,
                                           const IExperienceCalculator& experienceCalculator,
                                           const items::IItemTemplatesRepository& itemTemplatesRepository,
                                           items::IAccountItemsProvider& accountItemsProvider) {
  const std::optional<AccountDto> dto = GetAccountDto(account, experienceCalculator, itemTemplatesRepository);
  if (!dto) {
    kLog.Error("Can't get account dto");
    return nullptr;
  }
  // The account is made only once the DTO is known to exist, so a failure leaves no half-filled
  // account behind.
  auto made = std::make_unique<Account>();
  made->SetAccountId(dto->AccountId);
  made->SetNickname(dto->Nickname);
  made->SetNextPossibleNicknameChangeAtUtc(dto->NextPossibleNicknameChangeAtUtc);
  made->InitializeFrom(dto->ExperienceDto, dto->SkillsDto, accountItemsProvider, &dto->Counters);
  return made;
}

// --- Experience and skills

UpdateExperienceResult UpdateExperience(int32_t increaseExperiencePoints, Account& account,
                                        const IExperienceCalculator& experienceCalculator,
                                        const std::vector<SkillExperienceEarned>& skillExperienceEarned) {
  // Read before the account is updated; afterwards both levels would be the same and no points for
  // new levels could be worked out.
  const int32_t oldLevel = account.GetLevel();
  const CalculateNewExperienceResult calculated =
      experienceCalculator.CalculateNewExperience(account.GetExperience(), increaseExperiencePoints);
  account.UpdateExperience(calculated.NewExperience);

  SkillsDto skills = account.GetSkills();
  skills.AddSkillPoints(experienceCalculator.CalculateSkillPointsEarned(oldLevel, calculated.NewExperience.Level));
  // Replaces the whole list with the calculator's result. The point count, just raised above, is a
  // separate field and stays.
  skills.Skills = experienceCalculator.CalculateSkillExperience(skills.Skills, skillExperienceEarned);
  account.UpdateSkills(skills);

  kLog.Info("Increase experience for account New experience: \"{NewExperience}\"", calculated.NewExperience);
  // The skills can be moved out here because the account has already been updated from them.
  return {calculated.NewExperience, std::move(skills), calculated.IsLevelIncreased,
          calculated.ExperiencePointsActualIncreased};
}

// Returns why the skill can't be raised, as text for the log, or null when it can.
static const char* WhyNot(const SkillLevelIncreaseDto& increase, const SkillsDto& skills,
                          const ISkillDataRepository& skillDataRepository) {
  // Comes first because the check of points below uses the index.
  const std::optional<size_t> index = skills.TryGetSkillIndex(increase.SkillId);
  if (!index) return "Can't increase level up skill, Skill is not found (skillId={skillId};newLevel={newLevel})";
  const SkillData* skillData = skillDataRepository.TryGetData(increase.SkillId);
  if (!skillData)
    return "Can't increase level up skill, Skill is not found in repository (skillId={skillId};newLevel={newLevel})";
  if (skillData->MaxVersion < increase.NewLevel)
    return "Can't increase level up skill, Skill is max level (skillId={skillId};newLevel={newLevel})";
  if (increase.NewLevel < 0)
    return "Can't increase level up skill, Skill level is negative (skillId={skillId};newLevel={newLevel})";
  // One level costs one point: going from 3 to 5 needs 2. Lowering from 5 to 3 gives -2, so it
  // passes even with 0 points.
  if (skills.SkillPointsCount < increase.NewLevel - skills.Skills[*index].Level)
    return "Can't increase level up skill, Skill points is not enough to increase skill up to level "
           "(skillId={skillId};newLevel={newLevel})";
  return nullptr;
}

std::optional<SkillsDto> SkillLevelIncrease(std::span<const SkillLevelIncreaseDto> skillLevelIncreaseList,
                                            Account& account, const ISkillDataRepository& skillDataRepository) {
  // Each change sees the results of those before it, so points returned by lowering one skill can
  // pay for raising the next. A refusal simply drops this copy.
  SkillsDto updatedSkills = account.GetSkills();
  SkillUtils::InitializeSkillsLevel(updatedSkills.Skills);
  for (const SkillLevelIncreaseDto& increase : skillLevelIncreaseList) {
    if (const char* reason = WhyNot(increase, updatedSkills, skillDataRepository)) {
      kLog.Error(reason, increase.SkillId, increase.NewLevel);
      return std::nullopt;
    }
    // WhyNot has just found this skill, so the index exists.
    SkillExperienceDto& skill = updatedSkills.Skills[*updatedSkills.TryGetSkillIndex(increase.SkillId)];
    // Uses the old level, so it must come before the assignment below. Raising from 3 to 5 adds -2
    // points, lowering from 5 to 3 adds 2.
    updatedSkills.AddSkillPoints(skill.Level - increase.NewLevel);
    skill.Level = increase.NewLevel;
  }
  // Reached only when every change was accepted; until here the account is untouched.
  account.MetaForceUpdateSkills(updatedSkills);
  return updatedSkills;
}

}  // namespace meta::AccountManagerUtils
