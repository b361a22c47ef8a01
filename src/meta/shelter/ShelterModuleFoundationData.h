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

// One level of a module: what it takes to build it, and what it brings.
struct ShelterModuleBuildRequirement {
  ENGINE_RECORD(ShelterModuleBuildRequirement)
  core::LocalizedReference LocalizedDescription;
  core::LocalizedReference LocalizedUpgradeDescription;
  std::vector<items::AttributeModifierPtr> AttributeModifiers;  // for the account, as long as the module has this level
  std::vector<items::ItemAsResource> RequiredItems;             // to be sent before the build can start
  int32_t BuildDuration = 0;                                    // seconds, before the account's multiplier
  int32_t MinAccountLevel = 0;
  std::vector<core::UniqueId> CompletedQuestIds;
  std::vector<items::BuiltLeveledShelterModule> BuiltLeveledShelterModules;
  core::UniqueId ItemTemplateId;  // of the module's item; empty for the default one

  // Whether the level asks for nothing. Its duration doesn't count.
  bool IsEmpty() const;
  items::UnlockRequirement GetUnlockRequirement() const;
};

// Something that can be built in every shelter, level by level. Modules are known by the id of their foundation: their
// items change with each level.
struct ShelterModuleFoundationData {
  ENGINE_RECORD(ShelterModuleFoundationData)
  core::UniqueId Id;
  core::LocalizedReference LocalizedName;
  core::LocalizedReference LocalizedDescription;
  core::LocalizedReference LocalizedShortDescription;
  core::LocalizedReference LocalizedUpgradeHeader;
  std::string IconAtlasName = "Atlases/IconsBuild.spriteatlas";
  std::string IconSpriteName;
  std::vector<ShelterModuleBuildRequirement> BuildPerLevelRequirements;  // from level 1 on

  const core::UniqueId& GetId() const { return Id; }
  int32_t GetMaxLevel() const { return static_cast<int32_t>(BuildPerLevelRequirements.size()); }
  // Null for a level that there isn't.
  const ShelterModuleBuildRequirement* GetBuildRequirementsFor(int32_t level) const;
  // Levels without texts of their own have those of the foundation.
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
