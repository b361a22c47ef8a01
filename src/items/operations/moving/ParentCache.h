#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "items/containers/ItemSlot.h"
#include "items/model/Cell.h"
#include "items/operations/processing/ErrorCodes.h"

namespace items {

class ItemsOperationContext;

// The place of an item: a cell of its parent's container, a slot of an equipment, or nowhere. Operations store the
// place before they move an item, and restore it when they are undone.
//
//   ParentCache place(*item, context, ItemSlotAccess::ForEveryone);
//   if (!place.RemoveFromParent(context, ErrorCode)) return false;
//   if (!destination.AddItem(*item)) return place.RestoreParent(context), false;
class ParentCache {
 public:
  // The place of no item.
  ParentCache() = default;
  // `equipmentSlotsAccess` is the player's access to the slots of the equipment.
  ParentCache(const Item& item, const ItemsOperationContext& context, ItemSlotAccess equipmentSlotsAccess);

  static const ParentCache Null;

  const core::UniqueId& ParentId() const { return _parentId; }
  const core::UniqueId& EquipmentId() const { return _equipmentId; }
  const core::UniqueId& GetParentOrEquipmentId() const { return _parentId.IsEmpty() ? _equipmentId : _parentId; }
  bool IsOrphan() const { return _parentId.IsEmpty() && _equipmentId.IsEmpty(); }

  // False when the item has another place now, or isn't allowed to leave; only the latter sets an error code. True for
  // an item without a place. The item has to be registered, now and when it is restored.
  bool RemoveFromParent(ItemsOperationContext& context, ErrorCodes& errorCode) const;
  // Removes an item that was just put there, to undo that. Ignores all rules, even for modules that a weapon needs.
  bool TakeBack(ItemsOperationContext& context) const;
  // Also restores the item's rotation. False when the place is occupied or doesn't exist any more.
  bool RestoreParent(ItemsOperationContext& context) const;

  // Whether both are the same place of the same item. Ignores the rotation.
  friend bool operator==(const ParentCache& a, const ParentCache& b) {
    return a._itemId == b._itemId && a._equipmentId == b._equipmentId && a._slotIndex == b._slotIndex &&
           a._parentId == b._parentId && a._position == b._position;
  }
  int32_t GetHashCode() const;

 private:
  enum class Rules { Ignore, Check };
  bool Remove(ItemsOperationContext& context, Rules rules, ErrorCodes& errorCode) const;
  bool RemoveFromContainer(Item& item, ItemsOperationContext& context, Rules rules, ErrorCodes& errorCode) const;
  bool RemoveFromSlot(const Item& item, ItemsOperationContext& context, Rules rules) const;

  core::UniqueId _itemId;
  bool _isRotated = false;
  core::UniqueId _equipmentId;
  ItemSlotAccess _equipmentSlotsAccess = ItemSlotAccess::ForNobody;
  int32_t _slotIndex = 0;
  core::UniqueId _parentId;
  Cell _position;
};

inline const ParentCache ParentCache::Null{};

}  // namespace items
