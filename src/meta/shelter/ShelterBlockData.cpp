/*
 * Describes the blocks of the shelter's screen for loading from data and finds them by foundation
 * or by tab. Both searches walk through all blocks in the repository's order, so that order
 * decides when several match. The pointers they return belong to the repository.
 */
#include "meta/shelter/ShelterBlockData.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace meta {

void Describe(engine::TypeBuilder<ShelterBlockData::BlockType>& t) {
  t.Value("None", ShelterBlockData::BlockType::None);
  t.Value("ShelterExit", ShelterBlockData::BlockType::ShelterExit);
}

void ShelterBlockData::ModuleData::Describe(engine::TypeBuilder<ModuleData>& t) {
  t.Field("ModuleFoundationId", &ModuleData::ModuleFoundationId);
}

void ShelterBlockData::Describe(engine::TypeBuilder<ShelterBlockData>& t) {
  t.Field("Id", &ShelterBlockData::Id);
  t.Field("LinkedTab", &ShelterBlockData::LinkedTab);
  t.Field("SpecialBlockType", &ShelterBlockData::SpecialBlockType);
  t.Field("PanelHeader", &ShelterBlockData::PanelHeader);
  t.Field("PanelHeaderNotBuilt", &ShelterBlockData::PanelHeaderNotBuilt);
  t.Field("ModulesData", &ShelterBlockData::ModulesData);
}

// Builds a new vector on each call, in the order of ModulesData and with any duplicates kept.
std::vector<core::UniqueId> ShelterBlockData::GetModuleUniqueIds() const {
  std::vector<core::UniqueId> ids;
  for (const ModuleData& module : ModulesData) ids.push_back(module.ModuleFoundationId);
  return ids;
}

const ShelterBlockData* IShelterBlockDataRepository::TryGetDataByFoundationId(
    const core::UniqueId& foundationId) const {
  // A count above 0 is enough, so a block that lists the foundation twice is found like any other.
  for (const auto& block : GetAllData())
    if (std::ranges::count(block->ModulesData, foundationId, &ShelterBlockData::ModuleData::ModuleFoundationId))
      return block.get();
  return nullptr;
}

const ShelterBlockData* IShelterBlockDataRepository::TryGetFirstDataByTabName(ShelterTabId tab) const {
  // If two blocks link to the same tab and the first has no modules, the second is returned.
  for (const auto& block : GetAllData())
    if (block->LinkedTab == tab && !block->ModulesData.empty()) return block.get();
  return nullptr;
}

}  // namespace meta
