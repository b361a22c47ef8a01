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

// Slot indices in the order in which to try the slots. An index is -1 for a slot type that the equipment lacks.
class SlotsOrder {
 public:
  auto begin() const { return _indices->cbegin(); }
  auto end() const { return _indices->cend(); }
  void Add(int32_t index) { _indices->push_back(index); }
  bool Has(int32_t index) const { return std::ranges::find(*_indices, index) != _indices->end(); }

 private:
  core::PooledCollectionHandle<std::vector<int32_t>> _indices = core::ObjectPool<std::vector<int32_t>>::Get();
};

// The equipment of a character: a fixed row of typed slots, each for one item. Slots are identified by their index, or
// by their type, which means the first slot of that type.
//
// An item in a slot has no parent: take it out of its container before you equip it. The content of an equipped
// backpack belongs to the backpack. Equipped items may lock and unlock all slots of a type.
//
// Functions return false for a refusal, and change nothing then. Getters throw for an index that doesn't exist, unless
// they say otherwise; placing an item there is refused with an error in the log. Main thread only.
class Equipment {
 public:
  // The settings need at least one slot, and have to outlive the equipment.
  Equipment(const core::UniqueId& id, const EquipmentSettingsData& settings);
  Equipment(const Equipment&) = delete;
  Equipment& operator=(const Equipment&) = delete;

  // Also the id of the item that shows the equipment as a container, and the container's id in events.
  const core::UniqueId& Id() const { return _id; }
  void SetId(const core::UniqueId& id) { _id = id; }
  const EquipmentSettingsData& Settings() const { return _settings; }
  const core::UniqueId& SettingsId() const { return _settings.Id; }

  // Changes with every change of a slot. The locks are already updated when the event is raised.
  int32_t Version() const { return _version; }
  engine::Event<Equipment&>& EquipmentChanged() { return _equipmentChanged; }
  // Call it after changes inside equipped items, such as the modules of a weapon. Doesn't raise the event.
  void ReworkMeUpdateEquipmentVersion();

  // --- Slots

  int32_t SlotsCount() const { return static_cast<int32_t>(_items.size()); }
  bool IsValidSlotIndex(int32_t slotIndex) const { return slotIndex >= 0 && slotIndex < SlotsCount(); }
  EquipmentSlotType GetSlotType(int32_t slotIndex) const;
  // -1 when the equipment has no such slot.
  int32_t GetSlotTypeIndex(EquipmentSlotType slotType) const;

  bool IsSlotSendable(int32_t slotIndex, ItemSlotAccess access) const;
  bool IsSlotVisible(int32_t slotIndex, ItemSlotAccess access) const;
  // Also true while the slot is locked: an item that was there before can still be taken out.
  bool IsSlotPickable(int32_t slotIndex, ItemSlotAccess access) const;
  // These functions return false while the slot is locked.
  bool IsSlotEquippable(int32_t slotIndex, ItemSlotAccess access) const;
  bool IsSlotSwappable(int32_t slotIndex, ItemSlotAccess access) const;

  // Whether the slot isn't locked. Slots of a type share their lock. Some start locked, until an item unlocks the type.
  bool IsSlotAvailable(int32_t slotIndex) const { return IsSlotAvailable(GetSlotType(slotIndex), slotIndex); }
  bool IsSlotAvailable(EquipmentSlotType slotType, int32_t slotIndex) const;
  bool IsBodyPartSlot(int32_t slotIndex) const;
  bool IsInBodyPartSlot(const core::UniqueId& itemId) const;
  bool IsPickupIgnoreSlot(int32_t slotIndex) const;  // true for slots of weapons
  bool IsSlotDissectable(int32_t slotIndex) const;
  bool IsSlotUndroppable(int32_t slotIndex) const;
  bool IsSlotNonInsuring(int32_t slotIndex) const;
  bool IsSlotNonWearing(int32_t slotIndex) const;
  bool IsSlotSendToQuestGiverAllowed(int32_t slotIndex) const;
  bool IsSlotWeightless(int32_t slotIndex) const;
  bool IsSlotModifiersMuted(int32_t slotIndex) const;
  bool IsSlotContainItem(int32_t slotIndex) const { return GetItemFromSlot(slotIndex) != nullptr; }

  // The texts for a player who taps a locked slot, or tries to put an item there. Null without a text.
  const core::LocalizedReference* TryGetLockedInfo(EquipmentSlotType slotType) const;
  const core::LocalizedReference* TryGetInteractionLockMessage(EquipmentSlotType slotType) const;
  bool IsSlotVisibleInEquipmentWhenLocked(EquipmentSlotType slotType) const;

  // --- Items. Null or -1 when there is none.

  struct EquippedItem {
    int32_t slotIndex;
    Item& item;
  };
  // The items of all slots that aren't empty, in the order of the slots.
  std::vector<EquippedItem> GetEquippedItems() const;
  Item* GetItemFromSlot(int32_t slotIndex) const;
  Item* GetItemFromSlot(EquipmentSlotType slotType) const;
  int32_t GetSlotIndexForItem(const core::UniqueId& itemId) const;
  bool IsEquipped(const core::UniqueId& itemId) const { return GetSlotIndexForItem(itemId) != -1; }
  bool IsEquipped(const Item& item) const { return IsEquipped(item.Id()); }
  // Also searches equipped containers, at any depth.
  Item* FindItem(const core::UniqueId& itemId) const;
  bool ContainsItem(const core::UniqueId& itemId) const { return FindItem(itemId) != nullptr; }
  // Appends the items slot by slot, each item before its content.
  void GatherItems(std::vector<Item*>& items, bool recursively) const;
  // The container in that slot, if the player has searched it. The status provider (may be null) decides that instead
  // of the container.
  IItemsContainer* GetInspectedItemsContainerFromSlot(EquipmentSlotType slotType,
                                                      const IItemStatusProvider* itemStatusProvider) const;

  // --- Placing

  // Whether the slot accepts this kind of item, also while it is occupied. False for an index that doesn't exist.
  bool IsAcceptItemInSlot(const Item& item, int32_t slotIndex) const;
  // Whether the item can be put into the slot now: the slot is empty and unlocked, and the item is no second armor.
  bool CanEquipItem(const Item& item, int32_t slotIndex) const;
  // The first slot that the item can be put into, in the item's slot order.
  std::optional<int32_t> CanEquipItem(const Item& item) const;

  // Equips the item. If it comes from another slot, the items of the two slots are swapped. Otherwise the caller has to
  // check before that the slot is empty, and that the item is no second armor.
  bool EquipItem(Item& item, int32_t slotIndex);
  // Equips the item in the first slot that CanEquipItem allows.
  bool EquipItem(Item& item);
  // Puts the item back into the slot that it has just left, even if another item has locked the slot since.
  bool ReturnItem(Item& item, int32_t slotIndex);

  // Whether the item can be added to the container in any slot, unless that container is broken. With `tryToEquip` also
  // whether a slot itself can take the item.
  bool CanAddItem(const Item& item, bool tryToEquip) const {
    return FindAvailableSlotIndexForItem(item, tryToEquip) != -1;
  }
  bool CanAddItem(const Item& item, int32_t slotIndex, bool tryToEquip) const;
  int32_t FindAvailableSlotIndexForItem(const Item& item, bool tryToEquip) const;
  bool TryAddItem(Item& item, int32_t slotIndex, bool tryToEquip);
  // Adds the item to a container in a slot. With `tryToEquip`, tries all slots before any container.
  bool TryAddItem(Item& item, bool tryToEquip);

  // Removes an item from its slot, not from equipped containers.
  bool RemoveItem(const Item& item);
  // Returns the removed item. Counts as a change of the equipment even for an empty slot.
  ItemPtr RemoveItemFromSlot(int32_t slotIndex);

  // First the default slots for this kind of item, then all others.
  SlotsOrder GetSlotsOrderForItem(const Item& item) const;
  // First the slots that are searched for ammunition, then all others.
  SlotsOrder GetSlotsOrderForWeaponReload() const;

 private:
  // How a slot can take an item: in the slot itself, or in the container there.
  struct Offer {
    bool slot = false;
    IItemsContainer* container = nullptr;
    explicit operator bool() const { return slot || container; }
  };

  const ItemSlot& SlotAt(int32_t slotIndex) const;
  bool CheckSlotIndex(int32_t slotIndex) const;
  Offer FindPlace(const Item& item, int32_t slotIndex, bool tryToEquip) const;
  // First the first slot of each of these types, then all others.
  SlotsOrder MakeOrder(std::span<const EquipmentSlotType> first) const;
  void OnSlotsChanged();
  void UpdateLockStates();

  core::UniqueId _id;
  const EquipmentSettingsData& _settings;
  std::vector<ItemPtr> _items;  // the item of each slot; the rules for the slots are in _settings
  engine::OrderedMap<EquipmentSlotType, EquipmentSlotLockState> _lockStates;
  int32_t _version = 0;
  engine::Event<Equipment&> _equipmentChanged;
};

}  // namespace items
