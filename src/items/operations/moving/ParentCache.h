#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "items/containers/ItemSlot.h"
#include "items/model/Cell.h"
#include "items/operations/processing/ErrorCodes.h"

namespace items {

class ItemsOperationContext;

// Where an item is: a cell of its parent's container, a slot of an equipment, or nowhere. Operations take it before
// they move the item, move the item out by it, and put it back by it when they are reverted.
//
//   ParentCache place(*item, context, ItemSlotAccess::ForEveryone);
//   if (!place.RemoveFromParent(context, ErrorCode)) return false;
//   if (!destination.AddItem(*item)) return place.RestoreParent(context), false;
class ParentCache {
 public:
  // Of no item.
  ParentCache() = default;
  // With the access that the player has to slots.
  ParentCache(const Item& item, const ItemsOperationContext& context, ItemSlotAccess equipmentSlotsAccess);

  static const ParentCache Null;

  const core::UniqueId& ParentId() const { return _parentId; }
  const core::UniqueId& EquipmentId() const { return _equipmentId; }
  const core::UniqueId& GetParentOrEquipmentId() const { return _parentId.IsEmpty() ? _equipmentId : _parentId; }
  bool IsOrphan() const { return _parentId.IsEmpty() && _equipmentId.IsEmpty(); }

  // False when the item isn't there any more, or may not leave: only then there is an error code. What has no place
  // leaves it with success. The item has to be registered, then and when it comes back.
  bool RemoveFromParent(ItemsOperationContext& context, ErrorCodes& errorCode) const;
  // The same for what has just been put there, to undo it: no rule holds it back, though a weapon may need it.
  bool TakeBack(ItemsOperationContext& context) const;
  // Also turns the item as it was. False when the place is taken or gone.
  bool RestoreParent(ItemsOperationContext& context) const;

  // Whether it is the same place of the same item, however turned.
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
