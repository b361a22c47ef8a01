#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/FunctionRef.h"
#include "engine/base/OrderedMap.h"
#include "engine/log/Log.h"
#include "items/dto/ItemDto.h"

// Functions that replace the ids in DTOs, also where parents and slots refer to them.
namespace items {

namespace EquipmentDtoUtils {

using GetNewItemIdFor = engine::FunctionRef<core::UniqueId(const core::UniqueId&)>;

// Throws for duplicate ids, and for a parent or a slot's item that is missing among the items.
void AssignNewItemIds(EquipmentDto& dto, GetNewItemIdFor getNewItemId);
std::vector<core::UniqueId> GetItemIds(const EquipmentDto& dto);
// The index of the slot's entry in SlotsInfo; -1 for an empty slot.
int32_t FindSlotInfoIndex(const EquipmentDto& dto, int32_t slotIndex);

}  // namespace EquipmentDtoUtils

namespace InventoryDtoUtils {

// Gives all items new ids; throws like the function for equipments.
void AssignNewItemIds(InventoryDto& inventory);

}  // namespace InventoryDtoUtils

// Copies items under new ids. The same object always maps an old id to the same new id.
class CloneAndRemapId {
 public:
  // A logger (may be null) gets a message for each copy.
  explicit CloneAndRemapId(const engine::Logger* logger = nullptr) : _logger(logger) {}

  ItemWithContainerDto Execute(const ItemWithContainerDto& itemWithContainer);

 private:
  core::UniqueId RemapId(const core::UniqueId& id);
  ItemDto Clone(const ItemDto& item);

  const engine::Logger* const _logger;
  engine::OrderedMap<core::UniqueId, core::UniqueId> _newIds;
};

}  // namespace items
