/*
 * Finds the disk to use next through AngleGrinderState: the first one it lists, or else whatever
 * is in the grinder's slot.
 */
#include "ui/items/views/interactions/AngleGrinderUtils.h"

#include "items/equipment/Equipment.h"
#include "items/operations/dissect/AngleGrinderState.h"

namespace ui::AngleGrinderUtils {

bool AngleGrinderDiskFilter(const items::Item& item) {
  return items::AngleGrinderState::IsDisk(item);
}

items::Item* TryGetNextDiskFromEquipment(const items::Equipment& equipment) {
  const std::vector<items::ItemPtr> disks = items::AngleGrinderState::GetDisks(equipment);
  // The returned raw pointer doesn't keep the item alive, and the local list is gone on return.
  return disks.empty() ? equipment.GetItemFromSlot(items::EquipmentSlotType::AngleGrinder) : disks.front().get();
}

}  // namespace ui::AngleGrinderUtils
