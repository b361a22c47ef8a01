#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/components/IProcessResult.h"
#include "items/model/IItemsFilter.h"

// Results of dissecting an item, as its template describes them.
namespace items {

// The item's lock breaks.
class BreakLockDissectResult final : public IProcessResult {
 public:
  ENGINE_TYPE(BreakLockDissectResult)
  std::shared_ptr<AbstractItemOperation> CreateItemOperation(ItemsOperationContext& context, int32_t playerId,
                                                             const Item* targetItem) const override;
};

// A part comes off a dead character, or all parts do.
class DismemberBodyDissectResult final : public IProcessResult {
 public:
  ENGINE_TYPE(DismemberBodyDissectResult)
  std::shared_ptr<AbstractItemOperation> CreateItemOperation(ItemsOperationContext& context, int32_t playerId,
                                                             const Item* targetItem) const override;
  bool DismembersBody() const override { return true; }
};

// The locks of all containers that a dead character wears break.
class UnlockEquipmentDissectResult final : public IProcessResult {
 public:
  ENGINE_TYPE(UnlockEquipmentDissectResult)
  std::shared_ptr<AbstractItemOperation> CreateItemOperation(ItemsOperationContext& context, int32_t playerId,
                                                             const Item* targetItem) const override;
};

// New items fall out of the item: those of another preset after each dissect.
class SpawnItemsDissectResult final : public IProcessResult {
 public:
  ENGINE_TYPE(SpawnItemsDissectResult)

  enum class WrapMode : int32_t { Default = 0, Loop = 1 };  // after the last preset: that one again, or the first one
  struct DissectItemsPreset {
    ENGINE_RECORD(DissectItemsPreset)
    core::UniqueId ItemsPresetId;
  };
  struct DissectResult {
    ENGINE_RECORD(DissectResult)
    std::vector<DissectItemsPreset> ItemsPresets;
    bool RandomizeItemsPresets = false;
    ItemsFilterPtr UnlockRequirements;  // for the player's account
  };

  std::shared_ptr<AbstractItemOperation> CreateItemOperation(ItemsOperationContext& context, int32_t playerId,
                                                             const Item* targetItem) const override;

 private:
  const core::UniqueId& GetPresetId(const DissectResult& result, int32_t dissectIndex) const;

  WrapMode _wrapMode = WrapMode::Default;
  std::vector<DissectResult> _dissectResults;  // the first one that the player may have is used
  bool _dynamicObjects = false;
  bool _personalObjects = false;  // only the player who dissects can see the items
};
void Describe(engine::TypeBuilder<SpawnItemsDissectResult::WrapMode>& t);

}  // namespace items
