#pragma once

#include <cstdint>
#include <optional>

#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "engine/base/Flags.h"
#include "engine/types/TypeInfo.h"
#include "items/model/IItemsFilter.h"
#include "items/model/Item.h"

namespace items {

// The players who have a right on a slot's item. Flags.
enum class ItemSlotAccess : uint8_t {
  ForNobody = 0,
  ForOwner = 1,   // the owner of the equipment
  ForOthers = 2,  // all other players, such as one who loots a dead character
  ForEveryone = 3
};
void Describe(engine::TypeBuilder<ItemSlotAccess>& t);
ENGINE_FLAGS(ItemSlotAccess);
constexpr bool IsGrantedFor(ItemSlotAccess slotAccess, ItemSlotAccess access) {
  return HasAny(slotAccess, access);
}

// A slot for one item, with its rules. Slot containers and equipments consist of slots; in design data, slots hold no
// items.
class ItemSlot {
 public:
  ENGINE_RECORD(ItemSlot)
  ItemSlot() = default;  // no type, and no access for anybody
  // Gives the same access for all actions.
  explicit ItemSlot(int32_t type, ItemsFilterPtr itemsFilter = nullptr,
                    ItemSlotAccess slotAccess = ItemSlotAccess::ForEveryone,
                    std::optional<core::LocalizedReference> localizedName = {});
  // Makes an empty slot with the rules of another one.
  static ItemSlot CreateInstanceFrom(const ItemSlot& configuration);

  // An EquipmentSlotType in an equipment, a WeaponSlotType in a weapon.
  int32_t Type() const { return _type; }
  ItemSlotAccess Sendable() const { return _sendable; }      // the players to whom the item is sent
  ItemSlotAccess Visible() const { return _visible; }        // the players who see the item
  ItemSlotAccess Pickable() const { return _pickable; }      // the players who can take the item out
  ItemSlotAccess Equippable() const { return _equippable; }  // the players who can put an item in
  ItemSlotAccess Swappable() const { return _swappable; }    // the players who can exchange the item for another
  const ItemsFilterPtr& ItemsFilter() const { return _itemsFilter; }
  bool DefaultLocked() const { return _defaultLocked; }  // locked until an equipped item unlocks the slot
  bool Weightless() const { return _weightless; }        // the item doesn't count as carried weight
  bool MuteModifiers() const { return _muteModifiers; }  // the item's modifiers have no effect
  const core::LocalizedReference& LocalizedName() const { return _localizedName; }

  bool IsContainItem() const { return _containedItem != nullptr; }
  Item* ContainedItem() const { return _containedItem.get(); }
  const core::UniqueId& ContainedItemId() const {
    return _containedItem ? _containedItem->Id() : core::UniqueId::Empty;
  }
  // Returns the previous item of the slot.
  ItemPtr SetContainedItem(ItemPtr item) { return std::exchange(_containedItem, std::move(item)); }
  // Whether the slot accepts this kind of item, also while it is occupied.
  bool IsAcceptItem(const Item& item) const { return IsNullOrCompatible(_itemsFilter, item); }

 private:
  int32_t _type = 0;
  ItemSlotAccess _sendable = ItemSlotAccess::ForNobody;
  ItemSlotAccess _visible = ItemSlotAccess::ForNobody;
  ItemSlotAccess _pickable = ItemSlotAccess::ForNobody;
  ItemSlotAccess _equippable = ItemSlotAccess::ForNobody;
  ItemSlotAccess _swappable = ItemSlotAccess::ForNobody;
  ItemsFilterPtr _itemsFilter;
  bool _defaultLocked = false;
  bool _weightless = false;
  bool _muteModifiers = false;
  core::LocalizedReference _localizedName;
  ItemPtr _containedItem;
};

}  // namespace items
