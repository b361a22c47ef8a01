#pragma once

#include <string>

#include "items/components/IProcessResult.h"
#include "items/components/ProcessOwnerComponent.h"
#include "items/operations/processing/AbstractItemOperation.h"
#include "items/spawn/ItemPresets.h"

// Results of using an item in the world.
namespace items {

// New items fall out of the used item.
class SpawnItemResult final : public IProcessResult {
 public:
  ENGINE_TYPE(SpawnItemResult)
  SpawnItemResult() = default;
  explicit SpawnItemResult(std::shared_ptr<const IItemAtSpawnPoint> item) : _item(std::move(item)) {}

  ItemOperationPtr CreateItemOperation(ItemsOperationContext& context, int32_t playerId,
                                       const Item* targetItem) const override;

 private:
  std::shared_ptr<const IItemAtSpawnPoint> _item;
  bool _dynamicObjects = false;
  bool _personalObjects = false;  // only the player who used the item can see them
};

// Describes an item that takes time before the result comes.
class ItemProcessDescription final : public IProcessDescription {
 public:
  ENGINE_TYPE(ItemProcessDescription)
  int32_t Duration = 0;  // seconds
  core::LocalizedReference InProgressOverrideLocalized;
  std::string AtlasName;  // the icon's atlas; IconName is the icon in it
  std::string IconName;

  int32_t BaseDuration() const override { return Duration; }
  const core::LocalizedReference& InProgressOverride() const override { return InProgressOverrideLocalized; }
};

}  // namespace items
