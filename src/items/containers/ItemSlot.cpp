/*
 * Builds item slots, copies their rules into empty slots and registers those rules by name. A slot
 * combines fixed rules with the item that it currently holds, and the code here keeps the two
 * apart.
 */
#include "items/containers/ItemSlot.h"

#include <utility>

#include "engine/types/TypeBuilder.h"

namespace items {

// One access value fills all five rights; the locked, weightless and mute flags stay false.
// Without a name, the slot gets a default reference.
ItemSlot::ItemSlot(int32_t type, ItemsFilterPtr itemsFilter, ItemSlotAccess slotAccess,
                   std::optional<core::LocalizedReference> localizedName)
    : _type(type),
      _sendable(slotAccess),
      _visible(slotAccess),
      _pickable(slotAccess),
      _equippable(slotAccess),
      _swappable(slotAccess),
      _itemsFilter(std::move(itemsFilter)),
      _localizedName(std::move(localizedName).value_or(core::LocalizedReference())) {}

ItemSlot ItemSlot::CreateInstanceFrom(const ItemSlot& configuration) {
  ItemSlot slot = configuration;
  // The copy above also takes over the contained item. Without this reset, the new slot would
  // start out occupied if the configuration was.
  slot._containedItem = nullptr;
  return slot;
}

void Describe(engine::TypeBuilder<ItemSlotAccess>& t) {
  t.Value("ForNobody", ItemSlotAccess::ForNobody).Value("ForOwner", ItemSlotAccess::ForOwner);
  t.Value("ForOthers", ItemSlotAccess::ForOthers).Value("ForEveryone", ItemSlotAccess::ForEveryone);
}

// `_containedItem` is left out, so the description covers the rules but not the content.
void ItemSlot::Describe(engine::TypeBuilder<ItemSlot>& t) {
  t.TypeId("ItemSlot");
  t.Field("_type", &ItemSlot::_type);
  t.Field("_sendable", &ItemSlot::_sendable);
  t.Field("_visible", &ItemSlot::_visible);
  t.Field("_pickable", &ItemSlot::_pickable);
  t.Field("_equippable", &ItemSlot::_equippable);
  t.Field("_swappable", &ItemSlot::_swappable);
  t.Field("_itemsFilter", &ItemSlot::_itemsFilter);
  t.Field("_defaultLocked", &ItemSlot::_defaultLocked);
  t.Field("_weightless", &ItemSlot::_weightless);
  t.Field("_muteModifiers", &ItemSlot::_muteModifiers);
  t.Field("_localizedName", &ItemSlot::_localizedName);
}

}  // namespace items
