#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "items/containers/ItemSlot.h"
#include "items/equipment/EquipmentSlotType.h"

namespace items {

// The layout of one kind of loadout: which slots there are, and the lists of slots that rules elsewhere ask for. All
// equipments made of a row share it.
struct EquipmentSettingsData {
  ENGINE_RECORD(EquipmentSettingsData)

  using SlotTypes = std::vector<EquipmentSlotType>;

  // Which slot holds the item of a part of the body.
  struct EquipmentSlotToBodyPartId {
    ENGINE_RECORD(EquipmentSlotToBodyPartId)
    EquipmentSlotType SlotType = EquipmentSlotType::None;
    int32_t BodyPartId = 0;
  };

  // When the item of the one slot is cut away, that of the other goes with it.
  struct EquipmentSlotLink {
    ENGINE_RECORD(EquipmentSlotLink)
    EquipmentSlotType SlotType = EquipmentSlotType::None;
    EquipmentSlotType LinkedSlotType = EquipmentSlotType::None;
  };

  // Where items of a kind go first.
  struct ItemDefaultSlotData {
    ENGINE_RECORD(ItemDefaultSlotData)
    ItemsFilterPtr ItemsFilter;  // every item without one
    SlotTypes SlotTypeOrder;
  };

  // What counts as loot that the player is offered to move to the inventory after a raid.
  struct MoveItemsToInventoryAfterSessionData {
    ENGINE_RECORD(MoveItemsToInventoryAfterSessionData)
    ItemsFilterPtr UiUnlockRequirements;  // for the account's items, any of them; always offered without one
    SlotTypes SlotsWithContainers;        // whose contents count
    SlotTypes SlotsWithItems;             // whose items count
  };

  struct ResetSlotsDurabilityData {
    ENGINE_RECORD(ResetSlotsDurabilityData)
    SlotTypes SlotsForReset;
  };

  struct LockedSlotSetting {
    ENGINE_RECORD(LockedSlotSetting)
    EquipmentSlotType SlotType = EquipmentSlotType::None;
    core::LocalizedReference ClickLockedMessage;       // the player taps the slot
    core::LocalizedReference EquipWhileLockedMessage;  // the player puts an item there
  };

  const core::UniqueId& GetId() const { return Id; }

  core::UniqueId Id;
  std::string Alias;       // for designers
  bool IsDefault = false;  // the row for ids that no row has
  std::vector<ItemSlot> ItemSlots;
  SlotTypes BodyPartSlots;
  std::vector<EquipmentSlotToBodyPartId> BodyPartIdToSlotMapping;
  SlotTypes UnlosableItemSlots;    // survive a death
  SlotTypes UndroppableItemSlots;  // nothing leaves them for the world or another place
  SlotTypes DissectableItemSlots;  // what dissecting the whole body gives
  SlotTypes NonInsuringSlots;      // no insurance covers them
  SlotTypes NonWearingSlots;       // their items keep a perfect condition
  SlotTypes EquippedItemSendToQuestGiverAllowedSlots;
  std::vector<EquipmentSlotLink> LinkedItemSlots;
  std::vector<ItemDefaultSlotData> ItemDefaultSlots;  // the first whose filter accepts an item counts
  MoveItemsToInventoryAfterSessionData MoveItemsToInventoryAfterSessionSettings;
  ResetSlotsDurabilityData ResetSlotsDurabilitySettings;  // full durability again after a raid
  SlotTypes WeaponReloadSlotTypeOrder;                    // searched first for magazines, cartridges and disks
  std::vector<LockedSlotSetting> LockedSlotMessages;      // these slots are shown while they are locked
  SlotTypes ShowLockedInHudAsEmpty;
  bool LootedAsContainer = false;  // looted as one container rather than slot by slot
};

}  // namespace items
