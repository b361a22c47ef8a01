/*
 * Builds account contexts from the caller's parts and options plus the factory's own repositories
 * and calculator.
 */
#include "meta/account/AccountContextFactory.h"

namespace meta {

std::shared_ptr<AccountContext> AccountContextFactory::Create(AccountContext::Parts parts,
                                                              AccountContext::Options options) const {
  return std::make_shared<AccountContext>(std::move(parts), _repositories, _experienceCalculator, options);
}

// --- EmptyExperienceCalculator

using Calculator = AccountContextFactory::EmptyExperienceCalculator;

CalculateNewExperienceResult Calculator::CalculateNewExperience(const ExperienceDto&, int32_t) const {
  return {};
}

// Clears the output as well as returning false, so old values in a reused DTO don't survive the
// call.
bool Calculator::CalculateCurrentExperience(const ExperienceData&, ExperienceDto& experienceDto) const {
  experienceDto = {};
  return false;
}

bool Calculator::CalculateCurrentSkillsLevel(const AccountSkillsData&, const ExperienceData&,
                                             SkillsDto& skillDto) const {
  skillDto = {};
  return false;
}

int16_t Calculator::CalculateSkillPointsEarned(int32_t, int32_t) const {
  return 0;
}

// Returns an empty list, not the skills it was given, so AccountManagerUtils::UpdateExperience
// would empty the account's skill list if it ran with this calculator.
std::vector<SkillExperienceDto> Calculator::CalculateSkillExperience(const std::vector<SkillExperienceDto>&,
                                                                     const std::vector<SkillExperienceEarned>&) const {
  return {};
}

}  // namespace meta
