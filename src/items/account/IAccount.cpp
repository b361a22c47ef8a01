/*
 * Decides slot access by comparing equipment ids, so a different object with the same id still
 * counts as the player's own, and a null argument gets owner access.
 */
#include "items/account/IAccount.h"

#include "items/equipment/Equipment.h"

namespace items {

ItemSlotAccess IAccount::GetEquipmentAccess(const Equipment* equipment) const {
  if (!equipment) return ItemSlotAccess::ForOwner;
  const Equipment* own = GetEquipment();
  return own && own->Id() == equipment->Id() ? ItemSlotAccess::ForOwner : ItemSlotAccess::ForOthers;
}

}  // namespace items
