/*
 * Describes foundations and their levels to the engine's type system, and looks up a level's data.
 * Levels count from 1 while the vector counts from 0, and GetBuildRequirementsFor is the one place
 * that converts between them. The text getters go through GetNearestLevel and fall back to more
 * general texts.
 */
#include "meta/shelter/ShelterModuleFoundationData.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace meta {

// The names are plain strings, so renaming a member doesn't change the name it is registered
// under.
void ShelterModuleBuildRequirement::Describe(engine::TypeBuilder<ShelterModuleBuildRequirement>& t) {
  t.Field("LocalizedDescription", &ShelterModuleBuildRequirement::LocalizedDescription);
  t.Field("LocalizedUpgradeDescription", &ShelterModuleBuildRequirement::LocalizedUpgradeDescription);
  t.Field("AttributeModifiers", &ShelterModuleBuildRequirement::AttributeModifiers);
  t.Field("RequiredItems", &ShelterModuleBuildRequirement::RequiredItems);
  t.Field("BuildDuration", &ShelterModuleBuildRequirement::BuildDuration);
  t.Field("MinAccountLevel", &ShelterModuleBuildRequirement::MinAccountLevel);
  t.Field("CompletedQuestIds", &ShelterModuleBuildRequirement::CompletedQuestIds);
  t.Field("BuiltLeveledShelterModules", &ShelterModuleBuildRequirement::BuiltLeveledShelterModules);
  t.Field("ItemTemplateId", &ShelterModuleBuildRequirement::ItemTemplateId);
}

// An account level of 0 or 1 counts as no requirement. Initialize builds the first level at once
// when this is true, so a new kind of requirement must be tested here too.
bool ShelterModuleBuildRequirement::IsEmpty() const {
  return MinAccountLevel <= 1 && RequiredItems.empty() && CompletedQuestIds.empty() &&
         BuiltLeveledShelterModules.empty();
}

// Leaves out RequiredItems, which StartBuildShelterModule compares with the module's stored
// resources.
items::UnlockRequirement ShelterModuleBuildRequirement::GetUnlockRequirement() const {
  return {.MinAccountLevel = MinAccountLevel,
          .CompletedQuestIds = CompletedQuestIds,
          .BuiltLeveledShelterModules = BuiltLeveledShelterModules};
}

void ShelterModuleFoundationData::Describe(engine::TypeBuilder<ShelterModuleFoundationData>& t) {
  t.Field("Id", &ShelterModuleFoundationData::Id);
  t.Field("LocalizedName", &ShelterModuleFoundationData::LocalizedName);
  t.Field("LocalizedDescription", &ShelterModuleFoundationData::LocalizedDescription);
  t.Field("LocalizedShortDescription", &ShelterModuleFoundationData::LocalizedShortDescription);
  t.Field("LocalizedUpgradeHeader", &ShelterModuleFoundationData::LocalizedUpgradeHeader);
  t.Field("IconAtlasName", &ShelterModuleFoundationData::IconAtlasName);
  t.Field("IconSpriteName", &ShelterModuleFoundationData::IconSpriteName);
  t.Field("BuildPerLevelRequirements", &ShelterModuleFoundationData::BuildPerLevelRequirements);
}

// With three levels, level 3 is at index 2, while 0 and 4 give null. Callers that ask for
// CurrentLevel + 1 rely on that null at the top level.
const ShelterModuleBuildRequirement* ShelterModuleFoundationData::GetBuildRequirementsFor(int32_t level) const {
  return level < 1 || level > GetMaxLevel() ? nullptr : &BuildPerLevelRequirements[static_cast<size_t>(level) - 1];
}

// Level 0 is a module that isn't built, so it has no level data. With three levels, 5 becomes 3.
// Without levels the limit is 0, which gives null again.
const ShelterModuleBuildRequirement* ShelterModuleFoundationData::GetNearestLevel(int32_t level) const {
  return level == 0 ? nullptr : GetBuildRequirementsFor(std::min(std::max(level, 1), GetMaxLevel()));
}

const core::LocalizedReference& ShelterModuleFoundationData::GetDescriptionFor(int32_t level) const {
  const ShelterModuleBuildRequirement* data = GetNearestLevel(level);
  return data && !data->LocalizedDescription.IsEmpty() ? data->LocalizedDescription : LocalizedDescription;
}

// Tries the level's upgrade text, then the level's description, then the foundation's description.
const core::LocalizedReference& ShelterModuleFoundationData::GetUpgradeDescriptionFor(int32_t level) const {
  const ShelterModuleBuildRequirement* data = GetNearestLevel(level);
  return data && !data->LocalizedUpgradeDescription.IsEmpty() ? data->LocalizedUpgradeDescription
                                                              : GetDescriptionFor(level);
}

}  // namespace meta
