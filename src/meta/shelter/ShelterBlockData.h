#pragma once

#include <cstdint>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "meta/state/ShelterTabId.h"

namespace meta {

// An area of the shelter's screen, with its modules.
struct ShelterBlockData {
  ENGINE_RECORD(ShelterBlockData)
  enum class BlockType : int32_t { None = 0, ShelterExit = 1 };

  struct ModuleData {
    ENGINE_RECORD(ModuleData)
    core::UniqueId ModuleFoundationId;
  };

  core::UniqueId Id;
  ShelterTabId LinkedTab = ShelterTabId::Inventory;  // the tab that the block opens
  BlockType SpecialBlockType = BlockType::None;
  core::LocalizedReference PanelHeader;
  core::LocalizedReference PanelHeaderNotBuilt;  // while none of the modules is built
  std::vector<ModuleData> ModulesData;

  const core::UniqueId& GetId() const { return Id; }
  std::vector<core::UniqueId> GetModuleUniqueIds() const;
};
void Describe(engine::TypeBuilder<ShelterBlockData::BlockType>& t);

class IShelterBlockDataRepository : public core::IMultiObjectDataRepository<ShelterBlockData, core::UniqueId> {
 public:
  // Both return the first match, or null. TryGetFirstDataByTabName ignores blocks without modules.
  const ShelterBlockData* TryGetDataByFoundationId(const core::UniqueId& foundationId) const;
  const ShelterBlockData* TryGetFirstDataByTabName(ShelterTabId tab) const;
};

class ShelterBlockDataRepository final
    : public core::MultiObjectDataRepository<ShelterBlockData, core::UniqueId, IShelterBlockDataRepository> {
 public:
  std::string_view FilePath() const override { return "shelter_modules.json"; }
};

// The tab that the shelter's screen opens for a module.
struct TabData {
  core::LocalizedReference BlockHeader;
  ShelterTabId TabName = ShelterTabId::Inventory;
  std::vector<core::UniqueId> ModuleUniqueIds;  // all modules of the block
};

}  // namespace meta
