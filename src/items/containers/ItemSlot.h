#pragma once

#include <cstdint>
#include <optional>

#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "engine/types/TypeInfo.h"
#include "items/filters/IItemsFilter.h"
#include "items/model/Item.h"

namespace items {

// Who may do something with a slot's item. Flags.
enum class ItemSlotAccess : uint8_t {
  ForNobody = 0,
  ForOwner = 1,   // whose equipment it is
  ForOthers = 2,  // such as one who loots a dead character
  ForEveryone = 3
};
void Describe(engine::TypeBuilder<ItemSlotAccess>& t);

constexpr bool IsGrantedFor(ItemSlotAccess slotAccess, ItemSlotAccess access) {
  return (static_cast<int>(slotAccess) & static_cast<int>(access)) != 0;
}

// A place for one item, and the rules for it. Slot containers and equipments are made of these; design data holds them
// without items.
class ItemSlot {
 public:
  ENGINE_RECORD(ItemSlot)
  ItemSlot() = default;  // no type, and no access for anybody
  // The same access for all that can be done.
  explicit ItemSlot(int32_t type, ItemsFilterPtr itemsFilter = nullptr,
                    ItemSlotAccess slotAccess = ItemSlotAccess::ForEveryone,
                    std::optional<core::LocalizedReference> localizedName = {});
  // An empty slot with the rules of another one.
  static ItemSlot CreateInstanceFrom(const ItemSlot& configuration);

  // An EquipmentSlotType in an equipment, the kind of module in a weapon.
  int32_t Type() const { return _type; }
  ItemSlotAccess Sendable() const { return _sendable; }      // to whom the item is sent
  ItemSlotAccess Visible() const { return _visible; }        // who sees it
  ItemSlotAccess Pickable() const { return _pickable; }      // who takes it out
  ItemSlotAccess Equippable() const { return _equippable; }  // who puts one in
  ItemSlotAccess Swappable() const { return _swappable; }    // who exchanges it for another
  const ItemsFilterPtr& ItemsFilter() const { return _itemsFilter; }
  bool DefaultLocked() const { return _defaultLocked; }  // until an equipped item unlocks it
  bool Weightless() const { return _weightless; }        // the item doesn't count as carried weight
  bool MuteModifiers() const { return _muteModifiers; }  // the item's modifiers have no effect
  const core::LocalizedReference& LocalizedName() const { return _localizedName; }

  bool IsContainItem() const { return _containedItem != nullptr; }
  Item* ContainedItem() const { return _containedItem.get(); }
  const core::UniqueId& ContainedItemId() const {
    return _containedItem ? _containedItem->Id() : core::UniqueId::Empty;
  }
  // Gives back what was in it.
  ItemPtr SetContainedItem(ItemPtr item) { return std::exchange(_containedItem, std::move(item)); }
  // Whether an item of this kind may be in it, taken or not.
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
