#pragma once

#include <cstdint>
#include <string>

#include "engine/types/TypeInfo.h"

namespace meta {

// The result of a raid for a player.
enum class BattleResultType : int32_t {
  EscapedSuccessfully = 0,
  EscapedTooEarly = 1,  // too little time and experience for a reward
  Died = 2,
  LostSignal = 3  // connection lost, or session cancelled
};
void Describe(engine::TypeBuilder<BattleResultType>& t);

// The experience that a player has earned in a raid. All zero for players that the battle server doesn't know.
struct PlayerExperienceEarned {
  ENGINE_RECORD(PlayerExperienceEarned)
  BattleResultType BattleResult = BattleResultType::EscapedSuccessfully;
  float BattleResultMultiplier = 0;
  int32_t SurviveExperience = 0;
  int32_t HealingExperience = 0;
  int32_t LootingExperience = 0;
  int32_t BattleExperience = 0;
  int32_t MobilityExperience = 0;
  int32_t TotalEarnedExperience = 0;  // the sum of the five fields above
  int32_t ExperienceBonus = 0;        // for the battle result

  // The experience that is added to the account.
  int32_t GetOverallExperience() const;
  std::string ToLogText() const;

  friend bool operator==(const PlayerExperienceEarned&, const PlayerExperienceEarned&) = default;
};

struct SkillExperienceEarned {
  ENGINE_RECORD(SkillExperienceEarned)
  int32_t SkillId = 0;
  int32_t Experience = 0;
};

}  // namespace meta
