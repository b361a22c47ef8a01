/*
 * Describes the repair rules and the two records nested in them. Unlike in PriceDto, the fields
 * have no numeric keys, only names.
 */
#include "items/data/RepairSettingsData.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void RepairKitOption::Describe(engine::TypeBuilder<RepairKitOption>& t) {
  t.Field("RepairStatus", &RepairKitOption::RepairStatus);
  t.Field("RepairEffect", &RepairKitOption::RepairEffect);
  t.Field("ChargesCost", &RepairKitOption::ChargesCost);
  // The default is 0, not 1, so an option that leaves the multiplier unset doesn't mean an
  // unchanged duration.
  t.Field("DurationMultiplier", &RepairKitOption::DurationMultiplier);
}

void BodyPartRepairOrder::Describe(engine::TypeBuilder<BodyPartRepairOrder>& t) {
  t.Field("BodyPartsIdsOrder", &BodyPartRepairOrder::BodyPartsIdsOrder);
}

void RepairSettingsData::Describe(engine::TypeBuilder<RepairSettingsData>& t) {
  // Durations and prices are maps by status, with one value for each. The full and auto options
  // are lists whose entries carry their own RepairStatus, so a status can occur there more than
  // once.
  t.Field("RepairStatusBaseDurations", &RepairSettingsData::RepairStatusBaseDurations);
  t.Field("RepairStatusBasePrices", &RepairSettingsData::RepairStatusBasePrices);
  t.Field("FullRepairBaseOptions", &RepairSettingsData::FullRepairBaseOptions);
  t.Field("AutoRepairBaseOptions", &RepairSettingsData::AutoRepairBaseOptions);
  t.Field("BodyPartsRepairOrderByStatus", &RepairSettingsData::BodyPartsRepairOrderByStatus);
  t.Field("BodyPartsRepairStatusRestricts", &RepairSettingsData::BodyPartsRepairStatusRestricts);
  t.Field("BodyPartsRemoveStatusOrder", &RepairSettingsData::BodyPartsRemoveStatusOrder);
  t.Field("UsableEquipmentSlotTypes", &RepairSettingsData::UsableEquipmentSlotTypes);
}

}  // namespace items
