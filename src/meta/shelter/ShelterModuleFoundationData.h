#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "items/attributes/AttributeModifiers.h"
#include "items/data/PriceDto.h"
#include "items/resources/UnlockRequirement.h"

namespace meta {

// One level of a module: the requirements for building it, and its benefits.
struct ShelterModuleBuildRequirement {
  ENGINE_RECORD(ShelterModuleBuildRequirement)
  core::LocalizedReference LocalizedDescription;
  core::LocalizedReference LocalizedUpgradeDescription;
  std::vector<items::AttributeModifierPtr> AttributeModifiers;  // for the account, while the module has this level
  std::vector<items::ItemAsResource> RequiredItems;             // to send before the build can start
  int32_t BuildDuration = 0;                                    // seconds, before the account's multiplier
  int32_t MinAccountLevel = 0;
  std::vector<core::UniqueId> CompletedQuestIds;
  std::vector<items::BuiltLeveledShelterModule> BuiltLeveledShelterModules;
  core::UniqueId ItemTemplateId;  // of the module's item; empty: the default template

  // Whether the level has no requirements. Ignores the duration.
  bool IsEmpty() const;
  items::UnlockRequirement GetUnlockRequirement() const;
};

// A module that can be built in every shelter, level by level. A module is named by the id of its foundation, since its
// item changes with each level.
struct ShelterModuleFoundationData {
  ENGINE_RECORD(ShelterModuleFoundationData)
  core::UniqueId Id;
  core::LocalizedReference LocalizedName;
  core::LocalizedReference LocalizedDescription;
  core::LocalizedReference LocalizedShortDescription;
  core::LocalizedReference LocalizedUpgradeHeader;
  std::string IconAtlasName = "Atlases/IconsBuild.spriteatlas";
  std::string IconSpriteName;
  std::vector<ShelterModuleBuildRequirement> BuildPerLevelRequirements;  // begins with level 1

  const core::UniqueId& GetId() const { return Id; }
  int32_t GetMaxLevel() const { return static_cast<int32_t>(BuildPerLevelRequirements.size()); }
  // Null for a level that doesn't exist.
  const ShelterModuleBuildRequirement* GetBuildRequirementsFor(int32_t level) const;
  // These return the foundation's text if the level has none.
  const core::LocalizedReference& GetDescriptionFor(int32_t level) const;
  const core::LocalizedReference& GetUpgradeDescriptionFor(int32_t level) const;

 private:
  const ShelterModuleBuildRequirement* GetNearestLevel(int32_t level) const;
};

using IShelterModuleFoundationDataRepository =
    core::IMultiObjectDataRepository<ShelterModuleFoundationData, core::UniqueId>;

class ShelterModuleFoundationDataRepository final
    : public core::MultiObjectDataRepository<ShelterModuleFoundationData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "shelter_module_foundations.json"; }
};

}  // namespace meta
