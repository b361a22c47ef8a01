#pragma once

#include <cstdint>
#include <string>

#include "engine/types/TypeInfo.h"

namespace meta {

// How a raid ended for a player.
enum class BattleResultType : int32_t {
  EscapedSuccessfully = 0,
  EscapedTooEarly = 1,  // too short and too poor a raid to be rewarded
  Died = 2,
  LostSignal = 3  // the connection, or the session was cancelled
};
void Describe(engine::TypeBuilder<BattleResultType>& t);

// A player's experience from one raid. All zero when the battle server knows nothing of the player.
struct PlayerExperienceEarned {
  ENGINE_RECORD(PlayerExperienceEarned)
  BattleResultType BattleResult = BattleResultType::EscapedSuccessfully;
  float BattleResultMultiplier = 0;
  int32_t SurviveExperience = 0;
  int32_t HealingExperience = 0;
  int32_t LootingExperience = 0;
  int32_t BattleExperience = 0;
  int32_t MobilityExperience = 0;
  int32_t TotalEarnedExperience = 0;  // the five above together
  int32_t ExperienceBonus = 0;        // for the result

  // What the account gets.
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
