#pragma once

#include <cstdint>

#include "items/equipment/EquipmentSlotType.h"
#include "items/model/Item.h"

namespace items {

// The loadout of a character, as the rules of items see it: slots for items, which have no parent while they are in
// one.
class IEquipment {
 public:
  virtual ~IEquipment() = default;

  virtual int32_t SlotsCount() const = 0;
  virtual EquipmentSlotType GetSlotType(int32_t index) const = 0;
  // Null for an empty slot.
  virtual Item* GetItemFromSlot(int32_t index) const = 0;
  // Whether its items don't wear off.
  virtual bool IsSlotNonWearing(int32_t index) const = 0;
  // Whether what is in it may be handed to a quest giver.
  virtual bool IsSlotSendToQuestGiverAllowed(int32_t index) const = 0;
  // Whether the item itself is in a slot, not within another one.
  virtual bool IsEquipped(const Item& item) const = 0;
  virtual bool RemoveItem(const Item& item) = 0;
};

// Where an account keeps its items.
class IAccountStorage {
 public:
  virtual ~IAccountStorage() = default;

  virtual IEquipment* GetEquipment() const = 0;       // may be null
  virtual IItemsContainer* GetInventory() const = 0;  // may be null
};

}  // namespace items
