#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/LocalizedReference.h"
#include "items/attributes/AttributeModificationSources.h"
#include "items/model/IItemsFilter.h"

namespace meta {

enum class SkillCategory : uint8_t { Combat = 0, Utility = 1 };
void Describe(engine::TypeBuilder<SkillCategory>& t);

// A source of experience for a skill: experience in raids that was earned with matching items.
struct SkillExperienceSource {
  ENGINE_RECORD(SkillExperienceSource)
  float Multiplier = 1;
  items::ItemsFilterPtr ItemsFilter;
};

struct SkillExperienceData {
  ENGINE_RECORD(SkillExperienceData)
  // These two aren't used.
  float NextLevelMultiplyCoefficient = 0;
  float NextLevelSumCoefficient = 0;
  std::vector<SkillExperienceSource> SkillExperienceSources;
};

struct PerkRequirements {
  ENGINE_RECORD(PerkRequirements)
  int32_t SkillLevel = 0;
  items::ItemsFilterPtr ActiveEquippedItem;  // for the item in the character's hands; may be null
};

// The changes of a character by a skill, from some level on.
struct PerkData {
  ENGINE_RECORD(PerkData)
  bool IsDisabled = false;
  core::LocalizedReference LocalizedName;
  core::LocalizedReference LocalizedDescription;
  PerkRequirements Requirements;
  std::vector<items::AttributeModificationSourcePtr> AttributeModifications;
};

// The design data of a skill.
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
  int32_t Order = 0;  // on the skill screen
  SkillExperienceData SkillExperience;
  // The screen shows these values for combat skills, unless IgnoreFakeData is true.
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
