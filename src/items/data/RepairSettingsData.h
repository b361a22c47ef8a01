#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/types/TypeInfo.h"
#include "items/damage/BodyPartState.h"
#include "items/data/PriceDto.h"
#include "items/equipment/EquipmentSlotType.h"

namespace items {

// One thing that a repair kit can do.
struct RepairKitOption {
  ENGINE_RECORD(RepairKitOption)
  BodyPartStatus RepairStatus = BodyPartStatus::Normal;
  float RepairEffect = 0;  // health for each time
  float ChargesCost = 0;   // for each time
  float DurationMultiplier = 0;
};

struct BodyPartRepairOrder {
  ENGINE_RECORD(BodyPartRepairOrder)
  std::vector<int32_t> BodyPartsIdsOrder;
};

// How the parts of a body are repaired.
struct RepairSettingsData {
  ENGINE_RECORD(RepairSettingsData)
  engine::OrderedMap<BodyPartStatus, float> RepairStatusBaseDurations;  // seconds
  engine::OrderedMap<BodyPartStatus, PriceDto> RepairStatusBasePrices;
  std::vector<RepairKitOption> FullRepairBaseOptions;
  std::vector<RepairKitOption> AutoRepairBaseOptions;
  engine::OrderedMap<BodyPartStatus, BodyPartRepairOrder> BodyPartsRepairOrderByStatus;
  // With any of these, a part isn't repaired for that status.
  engine::OrderedMap<BodyPartStatus, BodyPartStatus> BodyPartsRepairStatusRestricts;
  std::vector<BodyPartStatus> BodyPartsRemoveStatusOrder;
  std::vector<EquipmentSlotType> UsableEquipmentSlotTypes;  // where kits are looked for
};

}  // namespace items
