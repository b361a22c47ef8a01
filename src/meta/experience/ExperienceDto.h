#pragma once

#include <cstdint>
#include <string>

#include "engine/types/TypeInfo.h"

namespace meta {

// The experience of an account. At the highest level, ExperiencePoints always equals NextLevelExperienceGoal.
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

// The saved part of an ExperienceDto. The goal comes from the design data.
struct ExperienceData {
  ENGINE_RECORD(ExperienceData)
  int32_t ExperiencePoints = 0;
  int32_t Level = 0;
};

}  // namespace meta
