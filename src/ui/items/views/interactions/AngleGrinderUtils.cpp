#include "ui/items/views/interactions/AngleGrinderUtils.h"

#include "items/components/DurabilityComponent.h"
#include "items/components/RepairComponents.h"
#include "items/components/UsageComponents.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"

namespace ui::AngleGrinderUtils {

bool AngleGrinderDiskFilter(const items::Item& item) {
  return item.HasComponent<items::AngleGrinderDiskComponent>() && item.HasComponent<items::DurabilityComponent>();
}

items::Item* TryGetNextDiskFromEquipment(const items::Equipment& equipment) {
  for (const int32_t slotIndex : equipment.GetSlotsOrderForWeaponReload()) {
    if (!equipment.IsValidSlotIndex(slotIndex)) continue;
    const items::Item* pouch = equipment.GetItemFromSlot(slotIndex);
    if (!pouch || !pouch->IsContainer() || !pouch->HasComponent<items::SupportWeaponReloadComponent>()) continue;
    for (items::Item& item : pouch->Container()->GetItems(false))
      if (AngleGrinderDiskFilter(item)) return &item;
  }
  return equipment.GetItemFromSlot(items::EquipmentSlotType::AngleGrinder);
}

}  // namespace ui::AngleGrinderUtils
