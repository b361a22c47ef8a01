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
  int32_t ExperiencePointsActualIncreased = 0;  // the highest level swallows the rest
  bool IsLevelIncreased = false;
};

// What an account has after experience was added.
struct UpdateExperienceResult {
  ENGINE_RECORD(UpdateExperienceResult)
  ExperienceDto NewExperience;
  std::optional<SkillsDto> NewSkills;
  bool IsLevelIncreased = false;
  int32_t ExperiencePointsActualIncreased = 0;
};

// How points become levels, and levels skill points.
class IExperienceCalculator {
 public:
  virtual ~IExperienceCalculator() = default;

  virtual CalculateNewExperienceResult CalculateNewExperience(const ExperienceDto& currentExperience,
                                                              int32_t increment) const = 0;
  // The experience that was stored, by today's design data. True when its points reach a further level by now.
  virtual bool CalculateCurrentExperience(const ExperienceData& experienceData, ExperienceDto& experienceDto) const = 0;
  // The same for the skills. True when some had to be added.
  virtual bool CalculateCurrentSkillsLevel(const AccountSkillsData& accountSkillsData,
                                           const ExperienceData& experienceData, SkillsDto& skillDto) const = 0;
  // For the levels after `levelFrom`, up to `levelTo`.
  virtual int16_t CalculateSkillPointsEarned(int32_t levelFrom, int32_t levelTo) const = 0;
  virtual std::vector<SkillExperienceDto> CalculateSkillExperience(
      const std::vector<SkillExperienceDto>& skills,
      const std::vector<SkillExperienceEarned>& skillExperienceEarned) const = 0;
};

}  // namespace meta
