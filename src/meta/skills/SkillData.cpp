/*
 * Describes the design data of skills and their perks to the type system, with one function for
 * each type. The functions hold no state and don't call each other; each one just lists names with
 * the members they belong to. The names are separate strings, so renaming a C++ member leaves the
 * registered name as it was, and a new member stays unregistered until it gets a line here.
 */
#include "meta/skills/SkillData.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

// A free function, because an enum can't have members. A new category needs its own Value here to
// have a registered name.
void Describe(engine::TypeBuilder<SkillCategory>& t) {
  t.Value("Combat", SkillCategory::Combat).Value("Utility", SkillCategory::Utility);
}

void SkillExperienceSource::Describe(engine::TypeBuilder<SkillExperienceSource>& t) {
  t.Field("Multiplier", &SkillExperienceSource::Multiplier);
  t.Field("ItemsFilter", &SkillExperienceSource::ItemsFilter);
}

void SkillExperienceData::Describe(engine::TypeBuilder<SkillExperienceData>& t) {
  t.Field("NextLevelMultiplyCoefficient", &SkillExperienceData::NextLevelMultiplyCoefficient);
  t.Field("NextLevelSumCoefficient", &SkillExperienceData::NextLevelSumCoefficient);
  t.Field("SkillExperienceSources", &SkillExperienceData::SkillExperienceSources);
}

void PerkRequirements::Describe(engine::TypeBuilder<PerkRequirements>& t) {
  t.Field("SkillLevel", &PerkRequirements::SkillLevel);
  t.Field("ActiveEquippedItem", &PerkRequirements::ActiveEquippedItem);
}

void PerkData::Describe(engine::TypeBuilder<PerkData>& t) {
  // Perks and skills each register their own IsDisabled, so one perk can be marked without marking
  // its skill.
  t.Field("IsDisabled", &PerkData::IsDisabled);
  t.Field("LocalizedName", &PerkData::LocalizedName);
  t.Field("LocalizedDescription", &PerkData::LocalizedDescription);
  t.Field("Requirements", &PerkData::Requirements);
  t.Field("AttributeModifications", &PerkData::AttributeModifications);
}

void SkillData::Describe(engine::TypeBuilder<SkillData>& t) {
  t.Field("Id", &SkillData::Id);
  t.Field("Alias", &SkillData::Alias);
  t.Field("IsDisabled", &SkillData::IsDisabled);
  t.Field("Category", &SkillData::Category);
  t.Field("IconAtlasName", &SkillData::IconAtlasName);
  t.Field("IconName", &SkillData::IconName);
  t.Field("MaxVersion", &SkillData::MaxVersion);
  t.Field("LocalizedName", &SkillData::LocalizedName);
  t.Field("Order", &SkillData::Order);
  t.Field("SkillExperience", &SkillData::SkillExperience);
  t.Field("IgnoreFakeData", &SkillData::IgnoreFakeData);
  t.Field("FakeSkillLevel", &SkillData::FakeSkillLevel);
  t.Field("FakeTargetExperience", &SkillData::FakeTargetExperience);
  t.Field("FakeExperience", &SkillData::FakeExperience);
  t.Field("PerkList", &SkillData::PerkList);
}

}  // namespace meta
