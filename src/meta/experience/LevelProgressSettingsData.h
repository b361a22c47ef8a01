#pragma once

#include <cstdint>
#include <vector>

#include "core/data/SingleObjectDataRepository.h"
#include "engine/base/OrderedMap.h"
#include "items/model/IItemsFilter.h"
#include "meta/experience/PlayerExperienceEarned.h"

namespace meta {

// A coefficient for the levels from `MinLevel` to `MaxLevel`.
struct CoefficientPerLevel {
  ENGINE_RECORD(CoefficientPerLevel)
  int32_t MinLevel = 0;
  int32_t MaxLevel = 0;
  float Coefficient = 0;
};

// The experience for killing players of the levels from `LevelFrom` to `LevelTill`.
struct ExpPerHumanPlayerLevelRange {
  ENGINE_RECORD(ExpPerHumanPlayerLevelRange)
  int32_t LevelFrom = 0;
  int32_t LevelTill = 0;
  int32_t Experience = 0;
};

// The limits below which a return from a raid counts as too early.
struct EarlyReturnSettingsData {
  ENGINE_RECORD(EarlyReturnSettingsData)
  float SurviveSeconds = 0;
  float ExperienceAmount = 0;
  items::ItemsFilterPtr UnlockRequirement;  // for accounts that match; never used when null
};

// The experience for activities in raids, and the experience that each level needs.
struct LevelProgressSettingsData {
  ENGINE_RECORD(LevelProgressSettingsData)
  int32_t MaxLevel = 0;

  // Factors for the total experience of each activity.
  float ExpHumanPlayerMultiplier = 0;
  float ExpAIPlayerMultiplier = 0;
  float ExpPickedUpItemMultiplier = 0;
  float ExpTookOutItemMultiplier = 0;

  float ExpPerInspectedContainer = 0;
  float ExpPerHealthRestore = 0;
  // For statuses that players have cured on themselves, and for statuses that they have caused on others.
  float ExpPerJammedRestore = 0;
  float ExpPerDisabledRestore = 0;
  float ExpPerLeakingRestore = 0;
  float ExpPerJammedCause = 0;
  float ExpPerDisabledCause = 0;
  float ExpPerLeakingCause = 0;
  float ExpPerSurvivedSecond = 0;
  float ExpPerSprintedSecond = 0;

  // A level needs its number times the first value, plus the second; or the values of the first list entry that fits.
  float NextLevelMultiplyCoefficient = 0;
  float NextLevelSumCoefficient = 0;
  std::vector<CoefficientPerLevel> NextLevelMultiplyCoefficients;
  std::vector<CoefficientPerLevel> NextLevelSumCoefficients;

  std::vector<EarlyReturnSettingsData> EarlyReturnSettings;  // the first that fits is used
  std::vector<ExpPerHumanPlayerLevelRange> ExpPerHumanPlayerLevel;
  engine::OrderedMap<BattleResultType, float> ExpBattleFinishedTypeMultiplier;  // missing results have no bonus
  engine::OrderedMap<int32_t, int16_t> SkillPointsCountEarning;                 // skill points for reaching a level

  float GetLevelMultiplyCoefficient(int32_t level) const;
  float GetLevelSumCoefficient(int32_t level) const;
};

using ILevelProgressSettingsDataRepository = core::ISingleObjectDataRepository<LevelProgressSettingsData>;

class LevelProgressSettingsDataRepository final : public core::SingleObjectDataRepository<LevelProgressSettingsData> {
 public:
  std::string_view FilePath() const override { return "level_progress_settings.json"; }
};

}  // namespace meta
