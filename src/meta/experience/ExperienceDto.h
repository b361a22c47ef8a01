#pragma once

#include <cstdint>
#include <string>

#include "engine/types/TypeInfo.h"

namespace meta {

// How far an account is. At the highest level both points are equal, and stay so.
struct ExperienceDto {
  ENGINE_RECORD(ExperienceDto)
  int32_t Level = 0;
  int32_t ExperiencePoints = 0;  // within the level
  int32_t NextLevelExperienceGoal = 0;

  bool IsMaxLevelReached() const { return ExperiencePoints == NextLevelExperienceGoal; }
  float CalculateLevelProgress() const;  // in percent
  std::string ToLogText() const;

  friend bool operator==(const ExperienceDto&, const ExperienceDto&) = default;
};

// What is stored of it: the goal follows from the design data.
struct ExperienceData {
  ENGINE_RECORD(ExperienceData)
  int32_t ExperiencePoints = 0;
  int32_t Level = 0;
};

}  // namespace meta
