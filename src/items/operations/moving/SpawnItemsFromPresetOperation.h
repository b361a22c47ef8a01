#pragma once

#include <memory>

#include "core/values/UniqueId.h"
#include "items/operations/processing/ItemOperationBases.h"

namespace items {

class IItemAtSpawnPoint;

// Drops new items out of an item in the world, one after the other.
class SpawnItemsFromPresetOperation final : public AbstractServerOnlyItemOperation {
 public:
  ENGINE_TYPE(SpawnItemsFromPresetOperation)
  SpawnItemsFromPresetOperation() = default;
  // The items come from a generator, or are all items of a preset.
  SpawnItemsFromPresetOperation(const core::UniqueId& itemId, std::shared_ptr<const IItemAtSpawnPoint> itemAtSpawnPoint,
                                int32_t playerId, bool isDynamic, bool isPersonal)
      : _itemId(itemId),
        _itemAtSpawnPoint(std::move(itemAtSpawnPoint)),
        _playerId(playerId),
        _isDynamic(isDynamic),
        _isPersonal(isPersonal) {}
  SpawnItemsFromPresetOperation(const core::UniqueId& itemId, const core::UniqueId& itemsPresetId, int32_t playerId,
                                bool isDynamic, bool isPersonal)
      : _itemId(itemId),
        _itemsPresetId(itemsPresetId),
        _playerId(playerId),
        _isDynamic(isDynamic),
        _isPersonal(isPersonal) {}

  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  bool Execute(ItemsOperationContext& context) const;

  core::UniqueId _itemId;
  core::UniqueId _itemsPresetId;
  std::shared_ptr<const IItemAtSpawnPoint> _itemAtSpawnPoint;
  int32_t _playerId = -1;
  bool _isDynamic = false;   // the items fall to the ground
  bool _isPersonal = false;  // only this player can see the items
};

}  // namespace items
