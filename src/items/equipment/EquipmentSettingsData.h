#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "items/containers/ItemSlot.h"
#include "items/model/EquipmentSlotType.h"

namespace items {

// The layout of one kind of equipment: its slots, and lists of slots for various rules. All equipments with the same
// settings share this object.
struct EquipmentSettingsData {
  ENGINE_RECORD(EquipmentSettingsData)

  using SlotTypes = std::vector<EquipmentSlotType>;

  // The slot for the item of a body part.
  struct EquipmentSlotToBodyPartId {
    ENGINE_RECORD(EquipmentSlotToBodyPartId)
    EquipmentSlotType SlotType = EquipmentSlotType::None;
    int32_t BodyPartId = 0;
  };

  // When the item of one slot is cut off, the item of the other is cut off, too.
  struct EquipmentSlotLink {
    ENGINE_RECORD(EquipmentSlotLink)
    EquipmentSlotType SlotType = EquipmentSlotType::None;
    EquipmentSlotType LinkedSlotType = EquipmentSlotType::None;
  };

  // The slots that a kind of item is put into first.
  struct ItemDefaultSlotData {
    ENGINE_RECORD(ItemDefaultSlotData)
    ItemsFilterPtr ItemsFilter;  // null: every item
    SlotTypes SlotTypeOrder;
  };

  // The loot that the player can move to the inventory after a raid.
  struct MoveItemsToInventoryAfterSessionData {
    ENGINE_RECORD(MoveItemsToInventoryAfterSessionData)
    ItemsFilterPtr UiUnlockRequirements;  // for any of the account's items; null for no requirement
    SlotTypes SlotsWithContainers;        // the content of containers in these slots counts
    SlotTypes SlotsWithItems;             // the items in these slots count
  };

  struct ResetSlotsDurabilityData {
    ENGINE_RECORD(ResetSlotsDurabilityData)
    SlotTypes SlotsForReset;
  };

  struct LockedSlotSetting {
    ENGINE_RECORD(LockedSlotSetting)
    EquipmentSlotType SlotType = EquipmentSlotType::None;
    core::LocalizedReference ClickLockedMessage;       // shown when the player taps the slot
    core::LocalizedReference EquipWhileLockedMessage;  // shown when the player puts an item there
  };

  const core::UniqueId& GetId() const { return Id; }

  core::UniqueId Id;
  std::string Alias;       // for designers
  bool IsDefault = false;  // used for settings ids that don't exist
  std::vector<ItemSlot> ItemSlots;
  SlotTypes BodyPartSlots;
  std::vector<EquipmentSlotToBodyPartId> BodyPartIdToSlotMapping;
  SlotTypes UnlosableItemSlots;    // items in these slots survive a death
  SlotTypes UndroppableItemSlots;  // items can't leave these slots
  SlotTypes DissectableItemSlots;  // dissecting the whole body gives the items of these slots
  SlotTypes NonInsuringSlots;      // insurances don't cover items in these slots
  SlotTypes NonWearingSlots;       // items in these slots don't wear
  SlotTypes EquippedItemSendToQuestGiverAllowedSlots;
  std::vector<EquipmentSlotLink> LinkedItemSlots;
  std::vector<ItemDefaultSlotData> ItemDefaultSlots;  // the first entry whose filter accepts the item is used
  MoveItemsToInventoryAfterSessionData MoveItemsToInventoryAfterSessionSettings;
  ResetSlotsDurabilityData ResetSlotsDurabilitySettings;  // items that have full durability again after a raid
  SlotTypes WeaponReloadSlotTypeOrder;                    // searched first for magazines, cartridges and disks
  std::vector<LockedSlotSetting> LockedSlotMessages;      // these slots are shown while they are locked
  SlotTypes ShowLockedInHudAsEmpty;
  bool LootedAsContainer = false;  // other players loot it as one container, not slot by slot
};

}  // namespace items
