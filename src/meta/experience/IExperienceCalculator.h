#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "meta/experience/ExperienceDto.h"
#include "meta/experience/PlayerExperienceEarned.h"
#include "meta/skills/SkillsDto.h"

namespace meta {

struct CalculateNewExperienceResult {
  ExperienceDto NewExperience;
  int32_t ExperiencePointsActualIncreased = 0;  // less than earned at the highest level
  bool IsLevelIncreased = false;
};

// The result of adding experience to an account.
struct UpdateExperienceResult {
  ENGINE_RECORD(UpdateExperienceResult)
  ExperienceDto NewExperience;
  std::optional<SkillsDto> NewSkills;
  bool IsLevelIncreased = false;
  int32_t ExperiencePointsActualIncreased = 0;
};

// Calculates levels from experience points, and skill points from levels.
class IExperienceCalculator {
 public:
  virtual ~IExperienceCalculator() = default;

  virtual CalculateNewExperienceResult CalculateNewExperience(const ExperienceDto& currentExperience,
                                                              int32_t increment) const = 0;
  // Applies the current design data to saved experience. True when the points are now enough for a higher level.
  virtual bool CalculateCurrentExperience(const ExperienceData& experienceData, ExperienceDto& experienceDto) const = 0;
  // Applies the current design data to saved skills. True when skills were added.
  virtual bool CalculateCurrentSkillsLevel(const AccountSkillsData& accountSkillsData,
                                           const ExperienceData& experienceData, SkillsDto& skillDto) const = 0;
  // The skill points for the levels after `levelFrom`, up to `levelTo`.
  virtual int16_t CalculateSkillPointsEarned(int32_t levelFrom, int32_t levelTo) const = 0;
  virtual std::vector<SkillExperienceDto> CalculateSkillExperience(
      const std::vector<SkillExperienceDto>& skills,
      const std::vector<SkillExperienceEarned>& skillExperienceEarned) const = 0;
};

}  // namespace meta
