/*
 * Remembers the place of an item at construction and can later take the item out of that place or
 * put it back. The place is either a container with a position or an equipment with a slot index;
 * an item that is in neither has both ids empty. Only ids are kept, so each call looks the objects
 * up again and fails if a needed item is gone. RemoveFromParent and TakeBack share one path and
 * differ only in whether the rules for equipped items apply. RestoreParent relies on the same
 * stored values.
 */
#include "items/operations/moving/ParentCache.h"

#include "engine/log/Log.h"
#include "items/components/WeaponComponents.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

namespace {

const engine::Logger kLog = engine::Logger::Get("ItemOperations.ParentCache");

// Returns false for a module that its weapon needs, as long as the weapon is equipped.
bool CanLeave(const Item& item, const Item& parent, const ItemsOperationContext& context) {
  if (!EquipmentUtils::IsEquippedItemRequired(parent, item)) return true;
  // The search starts at the parent itself and climbs, so a module attached to another module
  // still finds its weapon.
  const Item* weapon = &parent;
  while (weapon && !weapon->HasComponent<IWeaponComponent>()) weapon = weapon->Parent();
  // The module is held back only if the weapon lies directly in an equipment. A weapon inside
  // another item, such as a backpack, can lose it.
  return !weapon || weapon->HasParent() || !context.FindOwner(weapon->Id());
}

}  // namespace

ParentCache::ParentCache(const Item& item, const ItemsOperationContext& context, ItemSlotAccess equipmentSlotsAccess)
    : _itemId(item.Id()),
      _isRotated(item.IsRotated()),
      _equipmentSlotsAccess(equipmentSlotsAccess),
      _slotIndex(-1),
      _position(Cell::None) {
  // The equipment is looked up only for an item without a parent. So at most one of the two ids is
  // set, and an empty parent id later leads to the slot.
  if (const Item* parent = item.Parent()) {
    _parentId = parent->Id();
    _position = parent->Container()->GetItemPosition(item);
  } else if (const Equipment* equipment = context.FindOwner(item.Id())) {
    _equipmentId = equipment->Id();
    _slotIndex = equipment->GetSlotIndexForItem(item.Id());
  }
}

bool ParentCache::RemoveFromParent(ItemsOperationContext& context, ErrorCodes& errorCode) const {
  return Remove(context, Rules::Check, errorCode);
}

bool ParentCache::TakeBack(ItemsOperationContext& context) const {
  ErrorCodes errorCode = ErrorCodes::None;
  // Undoing must not be stopped by rules about slot access or required modules. The error code is
  // dropped, since only a rule can set it.
  return Remove(context, Rules::Ignore, errorCode);
}

bool ParentCache::Remove(ItemsOperationContext& context, Rules rules, ErrorCodes& errorCode) const {
  errorCode = ErrorCodes::None;
  Item* item = context.FindItem(_itemId);
  if (!item) {
    kLog.Error("Can't find item with id to RemoveFromParent (itemId={ItemId})", _itemId);
    return false;
  }
  if (item->HasComponent<EquipmentContainerProvider>()) {
    kLog.Error("A character is no thing to be moved (itemId={ItemId})", _itemId);
    return false;
  }
  // The choice follows the remembered place, not the present one; each branch then compares it
  // with where the item is now.
  return _parentId.IsEmpty() ? RemoveFromSlot(*item, context, rules)
                             : RemoveFromContainer(*item, context, rules, errorCode);
}

bool ParentCache::RemoveFromContainer(Item& item, ItemsOperationContext& context, Rules rules,
                                      ErrorCodes& errorCode) const {
  // The item has gone to another container since, and taking it out there would disturb a place
  // this object knows nothing about. An item without a parent passes and is left to RemoveItem to
  // judge.
  if (item.HasParent() && item.Parent()->Id() != _parentId) {
    kLog.Error(
        "Current item parent doesn't equal to cached parent "
        "(currentItemId={CurrentItemId};cachedParentId={CachedParentId})",
        item.Parent()->Id(), _parentId);
    return false;
  }
  Item* parent = context.FindItem(_parentId);
  if (!parent) {
    kLog.Error("Can't find parent item (parentItemId={ParentId})", _parentId);
    return false;
  }
  if (!parent->IsContainer()) {
    kLog.Error("Parent is not container (parentItemId={ParentId})", _parentId);
    return false;
  }
  if (rules == Rules::Check && !CanLeave(item, *parent, context)) {
    // The only failure with its own code. After the others the code stays None, so callers have to
    // go by the return value.
    errorCode = context.IsBattleSession() ? ErrorCodes::IsRequiredToEquipInSession : ErrorCodes::IsRequiredToEquip;
    return false;
  }
  if (parent->Container()->RemoveItem(item)) return true;
  kLog.Error("Can't remove item from parent (itemId={ItemId};parentItemId={ParentId})", _itemId, _parentId);
  return false;
}

bool ParentCache::RemoveFromSlot(const Item& item, ItemsOperationContext& context, Rules rules) const {
  Equipment* equipment = context.FindEquipment(_equipmentId);
  if (!equipment) return true;  // the item was in no slot
  if (!equipment->IsValidSlotIndex(_slotIndex)) {
    kLog.Error("SlotIndex is invalid (slotIndex={SlotIndex})", _slotIndex);
    return false;
  }
  // Either permission is enough: the slot is refused only if the item can be neither picked nor
  // swapped.
  if (rules == Rules::Check && !equipment->IsSlotPickable(_slotIndex, _equipmentSlotsAccess) &&
      !equipment->IsSlotSwappable(_slotIndex, _equipmentSlotsAccess)) {
    kLog.Error("Can't access item from slot (itemId={ItemId};slotIndex={SlotIndex};access={Access})", _itemId,
               _slotIndex, _equipmentSlotsAccess);
    return false;
  }
  // Must come before the removal, which goes by the index alone and would take out whatever is in
  // the slot now.
  if (equipment->GetItemFromSlot(_slotIndex) != &item) {
    kLog.Error("Equipment contains another item in slot (equipmentId={EquipmentId};slotIndex={SlotIndex})",
               _equipmentId, _slotIndex);
    return false;
  }
  equipment->RemoveItemFromSlot(_slotIndex);
  return true;
}

bool ParentCache::RestoreParent(ItemsOperationContext& context) const {
  Item* item = context.FindItem(_itemId);
  if (!item) {
    kLog.Error("Can't find item with to RestoreParent (itemId={ItemId})", _itemId);
    return false;
  }
  // Set before the item is added, so that it already has its former orientation when the container
  // places it.
  item->SetRotated(_isRotated);
  if (_parentId.IsEmpty()) {
    Equipment* equipment = context.FindEquipment(_equipmentId);
    // Without an equipment there is no slot to return to. Restoring the rotation is all there is
    // to do, and that counts as success.
    if (!equipment || equipment->ReturnItem(*item, _slotIndex)) return true;
    kLog.Error("Can't equip item in slot index (itemId={ItemId};slotIndex={SlotIndex})", _itemId, _slotIndex);
    return false;
  }
  Item* parent = context.FindItem(_parentId);
  if (!parent) {
    kLog.Error("Can't find parent item (parentItemId={ParentId})", _parentId);
    return false;
  }
  if (!parent->IsContainer()) {
    kLog.Error("Parent item is not container (parentItemId={ParentId})", _parentId);
    return false;
  }
  if (parent->Container()->AddItem(*item, _position)) return true;
  kLog.Error("Can't add item in position (itemId={ItemId};position={Postion})", _itemId, _position);
  return false;
}

int32_t ParentCache::GetHashCode() const {
  const auto hashOf = [](const core::UniqueId& id) {
    // Folds the four words into one, for example 1, 2, 4 and 8 into 15.
    const std::array<uint32_t, 4> words = id.Words();
    return words[0] ^ words[1] ^ words[2] ^ words[3];
  };
  uint32_t hash = hashOf(_itemId);
  // Multiplying before each step makes the order count, so swapping two ids usually gives another
  // hash. With a hash of 2 and a part of 5, 794 ^ 5 gives 799. Unsigned numbers wrap around on
  // overflow, and a slot index of -1 becomes 4294967295. Rotation and slot access aren't included.
  for (const uint32_t part : {hashOf(_equipmentId), static_cast<uint32_t>(_slotIndex), hashOf(_parentId),
                              static_cast<uint32_t>(HashOf(_position))})
    hash = (hash * 397) ^ part;
  return static_cast<int32_t>(hash);
}

}  // namespace items
