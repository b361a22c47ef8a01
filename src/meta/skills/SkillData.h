#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/LocalizedReference.h"
#include "items/attributes/AttributeModificationSources.h"
#include "items/filters/IItemsFilter.h"

namespace meta {

enum class SkillCategory : uint8_t { Combat = 0, Utility = 1 };
void Describe(engine::TypeBuilder<SkillCategory>& t);

// Experience of raids that counts for a skill: what was earned with such items.
struct SkillExperienceSource {
  ENGINE_RECORD(SkillExperienceSource)
  float Multiplier = 1;
  items::ItemsFilterPtr ItemsFilter;
};

struct SkillExperienceData {
  ENGINE_RECORD(SkillExperienceData)
  // Nothing reads these two yet.
  float NextLevelMultiplyCoefficient = 0;
  float NextLevelSumCoefficient = 0;
  std::vector<SkillExperienceSource> SkillExperienceSources;
};

struct PerkRequirements {
  ENGINE_RECORD(PerkRequirements)
  int32_t SkillLevel = 0;
  items::ItemsFilterPtr ActiveEquippedItem;  // may be null; else for what the character has in its hands
};

// What a skill changes about a character from some level on.
struct PerkData {
  ENGINE_RECORD(PerkData)
  bool IsDisabled = false;
  core::LocalizedReference LocalizedName;
  core::LocalizedReference LocalizedDescription;
  PerkRequirements Requirements;
  std::vector<items::AttributeModificationSourcePtr> AttributeModifications;
};

// A skill as it was designed.
struct SkillData {
  ENGINE_RECORD(SkillData)
  int32_t Id = 0;  // a SkillId
  std::string Alias;
  bool IsDisabled = false;
  SkillCategory Category = SkillCategory::Combat;
  std::string IconAtlasName;
  std::string IconName;
  int16_t MaxVersion = 20;  // the highest level
  core::LocalizedReference LocalizedName;
  int32_t Order = 0;  // on the screen
  SkillExperienceData SkillExperience;
  // The screen shows these for a combat skill, unless they are to be ignored.
  bool IgnoreFakeData = false;
  int16_t FakeSkillLevel = 0;
  int16_t FakeTargetExperience = 0;
  int16_t FakeExperience = 0;
  std::vector<PerkData> PerkList;

  int32_t GetId() const { return Id; }
  bool IsCombat() const { return Category == SkillCategory::Combat; }
};

using ISkillDataRepository = core::IMultiObjectDataRepository<SkillData, int32_t>;

class SkillDataRepository final : public core::MultiObjectDataRepository<SkillData, int32_t> {
 public:
  std::string_view FilePath() const override { return "skills.json"; }
};

}  // namespace meta
