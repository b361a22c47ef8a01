#pragma once

#include <cstdint>

namespace meta {
struct LevelProgressSettingsData;
}

namespace battle {

struct PlayerSessionStatistics;

// Calculates the experience for each activity of a player in a raid.
struct PlayerSessionExperienceCalculator {
  struct ActivityExperience {
    int32_t Count = 0;
    int32_t Experience = 0;
  };

  ActivityExperience HumanPlayersKilled;
  ActivityExperience AIPlayersKilled;
  ActivityExperience ItemsInspected;
  ActivityExperience ItemsPickedUp;
  ActivityExperience ItemsTookOut;
  ActivityExperience HealthRestore;
  ActivityExperience JammedRestore;
  ActivityExperience DisabledRestore;
  ActivityExperience LeakingRestore;
  ActivityExperience JammedCause;
  ActivityExperience DisabledCause;
  ActivityExperience LeakingCause;
  ActivityExperience SurviveTime;
  ActivityExperience SprintTime;

  // Rounds up.
  static int32_t ExperienceOf(float amount, float multiplier);
  // The experience for killing a player of that level; 0 for levels that the settings lack.
  static int32_t GetExperienceForPlayerLevel(const meta::LevelProgressSettingsData& settings, int32_t level);

  // `survivedSeconds` count from the moment when the player joined.
  void CalculateExperience(const PlayerSessionStatistics& statistics, const meta::LevelProgressSettingsData& settings,
                           float survivedSeconds);

  int32_t SurviveExperience() const;
  int32_t HealingExperience() const;
  int32_t LootingExperience() const;
  int32_t BattleExperience() const;
  int32_t MobilityExperience() const;
  int32_t CalculateTotalEarnedExperience() const;
  int32_t CalculateExperienceBonus(float multiplier) const;
};

}  // namespace battle
