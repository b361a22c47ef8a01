/*
 * Calculates levels, goals and skill points from the design data. CalculateNewExperience does the
 * main work: it carries points over from level to level until they no longer reach the goal or no
 * goal is left. Loading a save takes the same path with an increment of 0, so changed goals apply
 * to old accounts too.
 */
#include "meta/experience/OfflineExperienceCalculator.h"

#include <algorithm>
#include <cmath>

#include "core/values/MathUtils.h"
#include "meta/skills/SkillUtils.h"

namespace meta {

std::optional<int32_t> OfflineExperienceCalculator::CalculateNextLevelExperiencePointsGoal(int32_t level) const {
  const LevelProgressSettingsData& settings = _levelProgressSettingsDataRepository.GetData();
  if (level >= settings.MaxLevel) return std::nullopt;
  const float goal =
      settings.GetLevelMultiplyCoefficient(level) * static_cast<float>(level) + settings.GetLevelSumCoefficient(level);
  // Fractions are rounded up: level 3 with a coefficient of 33.5 and a sum of 10 gives 110.5, and
  // so a goal of 111.
  return engine::TruncToInt32(std::ceil(goal));
}

CalculateNewExperienceResult OfflineExperienceCalculator::CalculateNewExperience(const ExperienceDto& currentExperience,
                                                                                 int32_t increment) const {
  ExperienceDto experience = currentExperience;
  experience.Level = std::max(experience.Level, 0);  // a damaged save may have any number
  std::optional<int32_t> goal = CalculateNextLevelExperiencePointsGoal(experience.Level);
  if (!goal) {
    // Equal values mark the highest level for IsMaxLevelReached. The other fields of the result
    // keep their defaults, so no increase is reported.
    experience.ExperiencePoints = experience.NextLevelExperienceGoal;
    return {experience};
  }
  // The sum is made in 64 bits because two large 32-bit numbers could overflow.
  int64_t points = int64_t{experience.ExperiencePoints} + increment;
  // With goals of 1000 and 1500, 900 points plus 300 leave 200 points in the next level. The loop
  // ends at MaxLevel at the latest, where there is no goal.
  while (goal && points >= *goal) {
    points -= *goal;
    // Keeps the last goal that was passed, since the highest level has none of its own to show.
    experience.NextLevelExperienceGoal = *goal;
    goal = CalculateNextLevelExperiencePointsGoal(++experience.Level);
  }
  const bool isLevelIncreased = experience.Level > currentExperience.Level;
  if (!goal) {
    experience.ExperiencePoints = experience.NextLevelExperienceGoal;
    // Points left over at the highest level are lost: if 200 of 300 remain, 100 are reported.
    return {experience, core::MathUtils::Saturate<int32_t>(std::max<int64_t>(increment - points, 0)), isLevelIncreased};
  }
  experience.ExperiencePoints = core::MathUtils::Saturate<int32_t>(points);
  experience.NextLevelExperienceGoal = *goal;
  return {experience, increment, isLevelIncreased};
}

bool OfflineExperienceCalculator::CalculateCurrentExperience(const ExperienceData& experienceData,
                                                             ExperienceDto& experienceDto) const {
  const auto& [points, level] = experienceData;
  // The two records declare level and points in opposite order. Without a goal, the points stand
  // in for it.
  const ExperienceDto stored{level, points, CalculateNextLevelExperiencePointsGoal(level).value_or(points)};
  const CalculateNewExperienceResult current = CalculateNewExperience(stored, 0);
  experienceDto = current.NewExperience;
  return current.IsLevelIncreased;
}

bool OfflineExperienceCalculator::CalculateCurrentSkillsLevel(const AccountSkillsData& accountSkillsData,
                                                              const ExperienceData& experienceData,
                                                              SkillsDto& skillDto) const {
  skillDto = accountSkillsData;
  if (skillDto.Skills.empty()) skillDto.SkillPointsCount = 0;
  int32_t spent = 0;
  for (const SkillExperienceDto& skill : skillDto.Skills) spent += skill.Level;
  // Design data may now give more points for levels that the account has already reached. Points are added, never
  // removed.
  const int32_t earned = CalculateSkillPointsEarned(0, experienceData.Level);
  // With 12 points earned, 3 unspent and 7 spent, 2 are added.
  skillDto.AddSkillPoints(std::max(earned - skillDto.SkillPointsCount - spent, 0));
  return SkillUtils::InitializeSkillsLevel(skillDto.Skills);
}

// `levelFrom` is excluded, so 3 to 5 counts levels 4 and 5, and adjoining ranges never count a
// level twice.
int16_t OfflineExperienceCalculator::CalculateSkillPointsEarned(int32_t levelFrom, int32_t levelTo) const {
  int64_t earned = 0;
  for (const auto& [level, count] : _levelProgressSettingsDataRepository.GetData().SkillPointsCountEarning)
    if (levelFrom < level && level <= levelTo) earned += count;
  return core::MathUtils::Saturate<int16_t>(earned);
}

}  // namespace meta
