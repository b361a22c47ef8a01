/*
 * Finds the two coefficients from which the goal of a level is calculated, and describes the
 * settings records field by field. Both getters share one lookup, which prefers an entry for a
 * range of levels to the general value. OfflineExperienceCalculator combines the results as
 * coefficient times level plus sum.
 */
#include "meta/experience/LevelProgressSettingsData.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace meta {

// Both ends of a range belong to it, and the first fitting entry wins where ranges overlap. With
// 50 for levels 1 to 10, 80 for 10 to 20 and a general value of 100, level 10 gives 50, level 15
// gives 80 and level 21 gives 100.
static float CoefficientAt(int32_t level, const std::vector<CoefficientPerLevel>& exceptions, float coefficient) {
  const auto exception = std::ranges::find_if(
      exceptions, [&](const CoefficientPerLevel& range) { return range.MinLevel <= level && level <= range.MaxLevel; });
  return exception == exceptions.end() ? coefficient : exception->Coefficient;
}

// The multiplier and the sum are looked up in separate lists, so a level can have an exception for
// one and use the general value for the other.
float LevelProgressSettingsData::GetLevelMultiplyCoefficient(int32_t level) const {
  return CoefficientAt(level, NextLevelMultiplyCoefficients, NextLevelMultiplyCoefficient);
}

float LevelProgressSettingsData::GetLevelSumCoefficient(int32_t level) const {
  return CoefficientAt(level, NextLevelSumCoefficients, NextLevelSumCoefficient);
}

void CoefficientPerLevel::Describe(engine::TypeBuilder<CoefficientPerLevel>& t) {
  t.Field("MinLevel", &CoefficientPerLevel::MinLevel);
  t.Field("MaxLevel", &CoefficientPerLevel::MaxLevel);
  t.Field("Coefficient", &CoefficientPerLevel::Coefficient);
}

void ExpPerHumanPlayerLevelRange::Describe(engine::TypeBuilder<ExpPerHumanPlayerLevelRange>& t) {
  t.Field("LevelFrom", &ExpPerHumanPlayerLevelRange::LevelFrom);
  t.Field("LevelTill", &ExpPerHumanPlayerLevelRange::LevelTill);
  t.Field("Experience", &ExpPerHumanPlayerLevelRange::Experience);
}

void EarlyReturnSettingsData::Describe(engine::TypeBuilder<EarlyReturnSettingsData>& t) {
  t.Field("SurviveSeconds", &EarlyReturnSettingsData::SurviveSeconds);
  t.Field("ExperienceAmount", &EarlyReturnSettingsData::ExperienceAmount);
  t.Field("UnlockRequirement", &EarlyReturnSettingsData::UnlockRequirement);
}

void LevelProgressSettingsData::Describe(engine::TypeBuilder<LevelProgressSettingsData>& t) {
  using Data = LevelProgressSettingsData;
  t.Field("MaxLevel", &Data::MaxLevel);
  t.Field("ExpHumanPlayerMultiplier", &Data::ExpHumanPlayerMultiplier);
  t.Field("ExpAIPlayerMultiplier", &Data::ExpAIPlayerMultiplier);
  t.Field("ExpPickedUpItemMultiplier", &Data::ExpPickedUpItemMultiplier);
  t.Field("ExpTookOutItemMultiplier", &Data::ExpTookOutItemMultiplier);
  t.Field("ExpPerInspectedContainer", &Data::ExpPerInspectedContainer);
  t.Field("ExpPerHealthRestore", &Data::ExpPerHealthRestore);
  t.Field("ExpPerJammedRestore", &Data::ExpPerJammedRestore);
  t.Field("ExpPerDisabledRestore", &Data::ExpPerDisabledRestore);
  t.Field("ExpPerLeakingRestore", &Data::ExpPerLeakingRestore);
  t.Field("ExpPerJammedCause", &Data::ExpPerJammedCause);
  t.Field("ExpPerDisabledCause", &Data::ExpPerDisabledCause);
  t.Field("ExpPerLeakingCause", &Data::ExpPerLeakingCause);
  t.Field("ExpPerSurvivedSecond", &Data::ExpPerSurvivedSecond);
  t.Field("ExpPerSprintedSecond", &Data::ExpPerSprintedSecond);
  // The singular names are the general values and the plural names are the lists of exceptions.
  // They differ only in the last letter, so take care not to swap them.
  t.Field("NextLevelMultiplyCoefficient", &Data::NextLevelMultiplyCoefficient);
  t.Field("NextLevelSumCoefficient", &Data::NextLevelSumCoefficient);
  t.Field("NextLevelMultiplyCoefficients", &Data::NextLevelMultiplyCoefficients);
  t.Field("NextLevelSumCoefficients", &Data::NextLevelSumCoefficients);
  t.Field("EarlyReturnSettings", &Data::EarlyReturnSettings);
  t.Field("ExpPerHumanPlayerLevel", &Data::ExpPerHumanPlayerLevel);
  t.Field("ExpBattleFinishedTypeMultiplier", &Data::ExpBattleFinishedTypeMultiplier);
  // The map key is the level that is reached, and the value is the number of skill points for that
  // level alone, not a running total.
  t.Field("SkillPointsCountEarning", &Data::SkillPointsCountEarning);
}

}  // namespace meta
