/*
 * Registers the fields of the equipment and inventory records with the type system. Each function
 * lists all fields of its record, so a new member needs a line here to become part of the
 * description. The names are separate string literals: renaming a member leaves the registered
 * name as it was.
 */
#include "items/equipment/EquipmentData.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void EquipmentData::Describe(engine::TypeBuilder<EquipmentData>& t) {
  t.Field("Id", &EquipmentData::Id);
  t.Field("SettingsId", &EquipmentData::SettingsId);
  t.Field("SlotsInfo", &EquipmentData::SlotsInfo);
  t.Field("Items", &EquipmentData::Items);
}

void EquipmentCollectionData::Describe(engine::TypeBuilder<EquipmentCollectionData>& t) {
  t.Field("Id", &EquipmentCollectionData::Id);
  t.Field("Alias", &EquipmentCollectionData::Alias);
  t.Field("UnlockRequirements", &EquipmentCollectionData::UnlockRequirements);
  // The elements are EquipmentData records, whose own fields are registered by the function above.
  t.Field("Equipments", &EquipmentCollectionData::Equipments);
}

void InventoryData::Describe(engine::TypeBuilder<InventoryData>& t) {
  t.Field("ItemDto", &InventoryData::ItemDto);
  t.Field("ItemsContainerDto", &InventoryData::ItemsContainerDto);
}

void EquipmentAutoRepairData::Describe(engine::TypeBuilder<EquipmentAutoRepairData>& t) {
  t.Field("AutoRepairStartedAtUtc", &EquipmentAutoRepairData::AutoRepairStartedAtUtc);
  t.Field("AutoRepairLastUpdatedAtUtc", &EquipmentAutoRepairData::AutoRepairLastUpdatedAtUtc);
  t.Field("AutoRepairWillBeDoneAtUtc", &EquipmentAutoRepairData::AutoRepairWillBeDoneAtUtc);
  t.Field("AutoRepairInitialWillBeDoneAtUtc", &EquipmentAutoRepairData::AutoRepairInitialWillBeDoneAtUtc);
}

}  // namespace items
