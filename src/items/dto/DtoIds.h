#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/FunctionRef.h"
#include "engine/base/OrderedMap.h"
#include "engine/log/Log.h"
#include "items/dto/ItemDto.h"

// Gives the items of a DTO other ids; parents and slots follow.
namespace items {

namespace EquipmentDtoUtils {

using GetNewItemIdFor = engine::FunctionRef<core::UniqueId(const core::UniqueId&)>;

// Throws for an id that is there twice, and for a parent or a slot's item that isn't among the items.
void AssignNewItemIds(EquipmentDto& dto, GetNewItemIdFor getNewItemId);
std::vector<core::UniqueId> GetItemIds(const EquipmentDto& dto);
// The place in SlotsInfo of what is in that slot, -1 when there is nothing.
int32_t FindSlotInfoIndex(const EquipmentDto& dto, int32_t slotIndex);

}  // namespace EquipmentDtoUtils

namespace InventoryDtoUtils {

// New ids for all; throws as above.
void AssignNewItemIds(InventoryDto& inventory);

}  // namespace InventoryDtoUtils

// Copies items under new ids. One object gives the same old id always the same new one.
class CloneAndRemapId {
 public:
  // With a logger, each copy is logged.
  explicit CloneAndRemapId(const engine::Logger* logger = nullptr) : _logger(logger) {}

  ItemWithContainerDto Execute(const ItemWithContainerDto& itemWithContainer);

 private:
  core::UniqueId RemapId(const core::UniqueId& id);
  ItemDto Clone(const ItemDto& item);

  const engine::Logger* const _logger;
  engine::OrderedMap<core::UniqueId, core::UniqueId> _newIds;
};

}  // namespace items
