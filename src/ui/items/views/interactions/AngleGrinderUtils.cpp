#include "ui/items/views/interactions/AngleGrinderUtils.h"

#include "items/components/DurabilityComponent.h"
#include "items/components/RepairComponents.h"
#include "items/equipment/Equipment.h"
#include "items/operations/dissect/AngleGrinderState.h"

namespace ui::AngleGrinderUtils {

bool AngleGrinderDiskFilter(const items::Item& item) {
  return item.HasComponent<items::AngleGrinderDiskComponent>() && item.HasComponent<items::DurabilityComponent>();
}

items::Item* TryGetNextDiskFromEquipment(const items::Equipment& equipment) {
  const std::vector<items::ItemPtr> disks = items::AngleGrinderState::GetDisks(equipment);
  return disks.empty() ? equipment.GetItemFromSlot(items::EquipmentSlotType::AngleGrinder) : disks.front().get();
}

}  // namespace ui::AngleGrinderUtils
