#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace meta {

// The skills that every account has.
enum class SkillId : int32_t {
  PistolHandling = 1,
  SubmachineGunHandling = 2,
  AssaultRifleHandling = 3,
  ShotgunHandling = 4,
  SniperRifleHandling = 5,
  MarksmanRifleHandling = 6,
  MachineGunHandling = 7,
  Throwing = 9,
  ItemFind = 10,
  FirstAid = 11,
  Combat = 12,
  Mobility = 13,
  MeleeHandling = 14,
  Backpacking = 16,
  AngleGrinderHandling = 17
};
void Describe(engine::TypeBuilder<SkillId>& t);

struct SkillExperienceDto {
  ENGINE_RECORD(SkillExperienceDto)
  int32_t Id = 0;  // a SkillId
  int16_t Level = 0;
  int32_t Experience = 0;
  int32_t NextLevelExperienceGoal = 0;

  friend bool operator==(const SkillExperienceDto&, const SkillExperienceDto&) = default;
};

struct SkillsDto {
  ENGINE_RECORD(SkillsDto)
  int16_t SkillPointsCount = 0;  // not spent yet
  std::vector<SkillExperienceDto> Skills;

  // Limits the sum to the range of the number.
  void AddSkillPoints(int32_t change);
  // The index in Skills; nothing for an unknown skill.
  std::optional<size_t> TryGetSkillIndex(int32_t skillId) const;

  friend bool operator==(const SkillsDto&, const SkillsDto&) = default;
};

// The saved form is the same.
using AccountSkillsData = SkillsDto;

// A request to raise a skill.
struct SkillLevelIncreaseDto {
  ENGINE_RECORD(SkillLevelIncreaseDto)
  int32_t SkillId = 0;
  int16_t NewLevel = 0;
};

}  // namespace meta
