#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "core/utils/ObjectPool.h"
#include "core/values/UniqueId.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "items/containers/ItemSlot.h"
#include "items/equipment/EquipmentSettingsData.h"

namespace items {

// Slot indices in the order in which they are to be tried. It may hold -1, for types that the equipment lacks.
class SlotsOrder {
 public:
  auto begin() const { return _indices->cbegin(); }
  auto end() const { return _indices->cend(); }
  void Add(int32_t index) { _indices->push_back(index); }
  bool Has(int32_t index) const { return std::ranges::find(*_indices, index) != _indices->end(); }

 private:
  core::PooledCollectionHandle<std::vector<int32_t>> _indices = core::ObjectPool<std::vector<int32_t>>::Get();
};

// The loadout of a character: a fixed row of typed slots, each for one item. Slots are named by their index, or by
// their type for the first of that type.
//
// An item in a slot has no parent: whoever equips one takes it out of its container before. What lies in an equipped
// backpack belongs to the backpack. Items that are equipped may lock and unlock the slots of whole types.
//
// Refusals are false results and change nothing. Asking about an index that doesn't exist throws, except where it says
// so; placing something there logs an Error and is refused. Main thread only.
class Equipment {
 public:
  // The settings need at least one slot, and have to outlive the equipment.
  Equipment(const core::UniqueId& id, const EquipmentSettingsData& settings);
  Equipment(const Equipment&) = delete;
  Equipment& operator=(const Equipment&) = delete;

  // Also that of the item which shows the equipment as a container, and the container's id in events.
  const core::UniqueId& Id() const { return _id; }
  void SetId(const core::UniqueId& id) { _id = id; }
  const EquipmentSettingsData& Settings() const { return _settings; }
  const core::UniqueId& SettingsId() const { return _settings.Id; }

  // Another number after each change of a slot. Locks are up to date when the event is raised.
  int32_t Version() const { return _version; }
  engine::Event<Equipment&>& EquipmentChanged() { return _equipmentChanged; }
  // For changes that no slot shows: the modules of an equipped weapon, say. Doesn't raise the event.
  void ReworkMeUpdateEquipmentVersion();

  // --- Slots

  int32_t SlotsCount() const { return static_cast<int32_t>(_items.size()); }
  bool IsValidSlotIndex(int32_t slotIndex) const { return slotIndex >= 0 && slotIndex < SlotsCount(); }
  EquipmentSlotType GetSlotType(int32_t slotIndex) const;
  // -1 when there is no such slot.
  int32_t GetSlotTypeIndex(EquipmentSlotType slotType) const;

  bool IsSlotSendable(int32_t slotIndex, ItemSlotAccess access) const;
  bool IsSlotVisible(int32_t slotIndex, ItemSlotAccess access) const;
  // These are false while the slot is locked.
  bool IsSlotPickable(int32_t slotIndex, ItemSlotAccess access) const;
  bool IsSlotEquippable(int32_t slotIndex, ItemSlotAccess access) const;
  bool IsSlotSwappable(int32_t slotIndex, ItemSlotAccess access) const;

  // Not locked. All slots of a type share their lock, but some begin locked, until an item unlocks the type.
  bool IsSlotAvailable(int32_t slotIndex) const { return IsSlotAvailable(GetSlotType(slotIndex), slotIndex); }
  bool IsSlotAvailable(EquipmentSlotType slotType, int32_t slotIndex) const;
  bool IsBodyPartSlot(int32_t slotIndex) const;
  bool IsPickupIgnoreSlot(int32_t slotIndex) const;  // those for weapons
  bool IsSlotDissectable(int32_t slotIndex) const;
  bool IsSlotUndroppable(int32_t slotIndex) const;
  bool IsSlotNonInsuring(int32_t slotIndex) const;
  bool IsSlotNonWearing(int32_t slotIndex) const;
  bool IsSlotSendToQuestGiverAllowed(int32_t slotIndex) const;
  bool IsSlotWeightless(int32_t slotIndex) const;
  bool IsSlotModifiersMuted(int32_t slotIndex) const;
  bool IsSlotContainItem(int32_t slotIndex) const { return GetItemFromSlot(slotIndex) != nullptr; }

  // What the player is told about a locked slot, on a tap and on putting an item there. Null without a text.
  const core::LocalizedReference* TryGetLockedInfo(EquipmentSlotType slotType) const;
  const core::LocalizedReference* TryGetInteractionLockMessage(EquipmentSlotType slotType) const;
  bool IsSlotVisibleInEquipmentWhenLocked(EquipmentSlotType slotType) const;

  // --- Items. Null or -1 when there is none.

  struct EquippedItem {
    int32_t slotIndex;
    Item& item;
  };
  // Of all slots that aren't empty, in their order.
  std::vector<EquippedItem> GetEquippedItems() const;
  Item* GetItemFromSlot(int32_t slotIndex) const;
  Item* GetItemFromSlot(EquipmentSlotType slotType) const;
  int32_t GetSlotIndexForItem(const core::UniqueId& itemId) const;
  bool IsEquipped(const core::UniqueId& itemId) const { return GetSlotIndexForItem(itemId) != -1; }
  bool IsEquipped(const Item& item) const { return IsEquipped(item.Id()); }
  // Also in equipped containers, at any depth.
  Item* FindItem(const core::UniqueId& itemId) const;
  bool ContainsItem(const core::UniqueId& itemId) const { return FindItem(itemId) != nullptr; }
  // Slot by slot, each item before what is inside it.
  void GatherItems(std::vector<Item*>& items, bool recursively) const;
  // The container in that slot, if the player has searched it. Asks the provider (may be null) rather than the
  // container.
  IItemsContainer* GetInspectedItemsContainerFromSlot(EquipmentSlotType slotType,
                                                      const IItemStatusProvider* itemStatusProvider) const;

  // --- Placing

  // Whether an item of that kind may be in the slot, taken or not. False for an index that doesn't exist.
  bool IsAcceptItemInSlot(const Item& item, int32_t slotIndex) const;
  // Whether the item can go into the slot as it is now: empty, not locked, and no second armor.
  bool CanEquipItem(const Item& item, int32_t slotIndex) const;
  // The first such slot in the item's order.
  std::optional<int32_t> CanEquipItem(const Item& item) const;

  // Moves an item that is in another slot, and what was in this one to there. Whether the slot is empty otherwise, and
  // a second armor, are the caller's to ask.
  bool EquipItem(Item& item, int32_t slotIndex);
  // Into the first slot that can have it.
  bool EquipItem(Item& item);
  // Back to where it was a moment ago, also when another item had locked the slot since it got there.
  bool ReturnItem(Item& item, int32_t slotIndex);

  // An item can also be added to the container in a slot, unless that is broken. With `tryToEquip` the slot itself
  // comes first.
  bool CanAddItem(const Item& item, bool tryToEquip) const {
    return FindAvailableSlotIndexForItem(item, tryToEquip) != -1;
  }
  bool CanAddItem(const Item& item, int32_t slotIndex, bool tryToEquip) const;
  int32_t FindAvailableSlotIndexForItem(const Item& item, bool tryToEquip) const;
  bool TryAddItem(Item& item, int32_t slotIndex, bool tryToEquip);
  // With `tryToEquip` all slots are tried before any container.
  bool TryAddItem(Item& item, bool tryToEquip);

  // Only from slots: what lies in equipped containers is removed there.
  bool RemoveItem(const Item& item);
  // Gives the item back. Counts as a change even when there was none.
  ItemPtr RemoveItemFromSlot(int32_t slotIndex);

  // Where this item goes first, then all other slots.
  SlotsOrder GetSlotsOrderForItem(const Item& item) const;
  // Where ammunition is looked for first, then all other slots.
  SlotsOrder GetSlotsOrderForWeaponReload() const;

 private:
  // What a slot has to offer: itself, or the container in it.
  struct Offer {
    bool slot = false;
    IItemsContainer* container = nullptr;
    explicit operator bool() const { return slot || container; }
  };

  const ItemSlot& SlotAt(int32_t slotIndex) const;
  bool CheckSlotIndex(int32_t slotIndex) const;
  Offer FindPlace(const Item& item, int32_t slotIndex, bool tryToEquip) const;
  // The first slots of these types, then the others.
  SlotsOrder MakeOrder(std::span<const EquipmentSlotType> first) const;
  void OnSlotsChanged();
  void UpdateLockStates();

  core::UniqueId _id;
  const EquipmentSettingsData& _settings;
  std::vector<ItemPtr> _items;  // by slot; the rules for the slots are those of the settings
  engine::OrderedMap<EquipmentSlotType, EquipmentSlotLockState> _lockStates;
  int32_t _version = 0;
  engine::Event<Equipment&> _equipmentChanged;
};

}  // namespace items
