/*
 * Describes the skill records for the type system and implements the small operations on an
 * account's skill list. The values registered for SkillId also decide which skills exist for
 * SkillUtils::GetSkillIds, and so what a new account's list contains.
 */
#include "meta/skills/SkillsDto.h"

#include <algorithm>

#include "core/values/MathUtils.h"
#include "engine/types/TypeBuilder.h"

namespace meta {

void SkillsDto::AddSkillPoints(int32_t change) {
  // The sum is made in 64 bits so that it can't overflow before it is limited: 32760 + 50 gives
  // 32767.
  SkillPointsCount = core::MathUtils::Saturate<int16_t>(int64_t{SkillPointsCount} + change);
}

std::optional<size_t> SkillsDto::TryGetSkillIndex(int32_t skillId) const {
  // The ids have gaps (no 8 and no 15), so an index can't be computed from an id: in a full list,
  // id 9 is at index 7.
  const auto skill = std::ranges::find(Skills, skillId, &SkillExperienceDto::Id);
  if (skill == Skills.end()) return std::nullopt;
  return skill - Skills.begin();
}

void Describe(engine::TypeBuilder<SkillId>& t) {
  using enum SkillId;
  // A new enumerator needs a line here, too, or GetSkillIds won't return it.
  t.Value("PistolHandling", PistolHandling);
  t.Value("SubmachineGunHandling", SubmachineGunHandling);
  t.Value("AssaultRifleHandling", AssaultRifleHandling);
  t.Value("ShotgunHandling", ShotgunHandling);
  t.Value("SniperRifleHandling", SniperRifleHandling);
  t.Value("MarksmanRifleHandling", MarksmanRifleHandling);
  t.Value("MachineGunHandling", MachineGunHandling);
  t.Value("Throwing", Throwing);
  t.Value("ItemFind", ItemFind);
  t.Value("FirstAid", FirstAid);
  t.Value("Combat", Combat);
  t.Value("Mobility", Mobility);
  t.Value("MeleeHandling", MeleeHandling);
  t.Value("Backpacking", Backpacking);
  t.Value("AngleGrinderHandling", AngleGrinderHandling);
}

void SkillExperienceDto::Describe(engine::TypeBuilder<SkillExperienceDto>& t) {
  t.Field("Id", &SkillExperienceDto::Id).Key(0);
  t.Field("Level", &SkillExperienceDto::Level).Key(1);
  t.Field("Experience", &SkillExperienceDto::Experience).Key(2);
  t.Field("NextLevelExperienceGoal", &SkillExperienceDto::NextLevelExperienceGoal).Key(3);
}

void SkillsDto::Describe(engine::TypeBuilder<SkillsDto>& t) {
  t.Field("SkillPointsCount", &SkillsDto::SkillPointsCount).Key(0);
  t.Field("Skills", &SkillsDto::Skills).Key(1);
}

void SkillLevelIncreaseDto::Describe(engine::TypeBuilder<SkillLevelIncreaseDto>& t) {
  t.Field("SkillId", &SkillLevelIncreaseDto::SkillId);
  t.Field("NewLevel", &SkillLevelIncreaseDto::NewLevel);
}

}  // namespace meta
