#pragma once

#include <memory>

#include "core/values/UniqueId.h"
#include "items/operations/processing/ItemOperationBases.h"

namespace items {

class IItemAtSpawnPoint;

// Has new items fall out of one that lies in the world, one after the other.
class SpawnItemsFromPresetOperation final : public AbstractServerOnlyItemOperation {
 public:
  ENGINE_TYPE(SpawnItemsFromPresetOperation)
  SpawnItemsFromPresetOperation() = default;
  // What a generator gives, or everything of a preset.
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
  bool _isDynamic = false;   // they fall
  bool _isPersonal = false;  // nobody else finds them
};

}  // namespace items
