#pragma once

#include <cstdint>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"
#include "items/model/BodyPartState.h"

namespace items {

enum class RepairStrategyType : int32_t {
  BodyPart = 0,                // one body part, with one kit
  BodyStatus = 1,              // one status on all body parts, with kits that the character carries
  FullRepair = 2,              // everything, for money
  Interrupt = 3,               // no repair
  SimultaneousFullRepair = 4,  // one body part, by the automatic repair
  AutoRepair = 5               // everything, by the automatic repair
};
void Describe(engine::TypeBuilder<RepairStrategyType>& t);

// Describes the damage to repair. Each type uses only some of the fields.
struct RepairStrategy {
  ENGINE_RECORD(RepairStrategy)
  RepairStrategyType StrategyType = RepairStrategyType::BodyPart;
  BodyPartStatus Status = BodyPartStatus::Normal;
  core::UniqueId ItemId;  // the kit
  int32_t BodyPartId = 0;
};

// One step of a plan. All values except RepeatCount are for one repetition.
struct RepairTask {
  ENGINE_RECORD(RepairTask)
  int32_t BodyPartId = 0;
  int32_t RepeatCount = 0;
  core::UniqueId ItemId;                           // the kit; empty for a repair without one
  BodyPartStatus Status = BodyPartStatus::Normal;  // the status that is removed; Damaged stands for restoring health
  float Health = 0;
  float Duration = 0;  // seconds
  float ChargesCost = 0;
};

// On the battle server: the repair task has to be done once.
class RepairBodyPartEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(RepairBodyPartEventArgs)
  int32_t PlayerId = 0;
  items::RepairTask RepairTask;
};

}  // namespace items
