#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/types/TypeInfo.h"
#include "items/data/PriceDto.h"
#include "items/model/BodyPartState.h"
#include "items/model/EquipmentSlotType.h"

namespace items {

// One kind of repair that a repair kit can do.
struct RepairKitOption {
  ENGINE_RECORD(RepairKitOption)
  BodyPartStatus RepairStatus = BodyPartStatus::Normal;
  float RepairEffect = 0;  // health restored by each repetition
  float ChargesCost = 0;   // charges used by each repetition
  float DurationMultiplier = 0;
};

struct BodyPartRepairOrder {
  ENGINE_RECORD(BodyPartRepairOrder)
  std::vector<int32_t> BodyPartsIdsOrder;
};

// Rules for the repair of body parts.
struct RepairSettingsData {
  ENGINE_RECORD(RepairSettingsData)
  engine::OrderedMap<BodyPartStatus, float> RepairStatusBaseDurations;  // seconds
  engine::OrderedMap<BodyPartStatus, PriceDto> RepairStatusBasePrices;
  std::vector<RepairKitOption> FullRepairBaseOptions;
  std::vector<RepairKitOption> AutoRepairBaseOptions;
  engine::OrderedMap<BodyPartStatus, BodyPartRepairOrder> BodyPartsRepairOrderByStatus;
  // For each status: the statuses that prevent its repair on a body part.
  engine::OrderedMap<BodyPartStatus, BodyPartStatus> BodyPartsRepairStatusRestricts;
  std::vector<BodyPartStatus> BodyPartsRemoveStatusOrder;
  std::vector<EquipmentSlotType> UsableEquipmentSlotTypes;  // the slots that are searched for kits
};

}  // namespace items
