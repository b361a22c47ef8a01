#pragma once

#include <cstdint>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"
#include "items/damage/BodyPartState.h"

namespace items {

enum class RepairStrategyType : int32_t {
  BodyPart = 0,                // one part, with one kit
  BodyStatus = 1,              // one kind of damage on all parts, with kits that the character carries
  FullRepair = 2,              // everything, for money
  Interrupt = 3,               // nothing
  SimultaneousFullRepair = 4,  // one part, as it repairs itself
  AutoRepair = 5               // everything, as it repairs itself
};
void Describe(engine::TypeBuilder<RepairStrategyType>& t);

// What is to be repaired. Each type looks only at the fields that it needs.
struct RepairStrategy {
  ENGINE_RECORD(RepairStrategy)
  RepairStrategyType StrategyType = RepairStrategyType::BodyPart;
  BodyPartStatus Status = BodyPartStatus::Normal;
  core::UniqueId ItemId;  // the kit
  int32_t BodyPartId = 0;
};

// One step of a plan. All but RepeatCount are meant for each time.
struct RepairTask {
  ENGINE_RECORD(RepairTask)
  int32_t BodyPartId = 0;
  int32_t RepeatCount = 0;
  core::UniqueId ItemId;                           // the kit; empty when it needs none
  BodyPartStatus Status = BodyPartStatus::Normal;  // what goes away; for Damaged, the health comes back
  float Health = 0;
  float Duration = 0;  // seconds
  float ChargesCost = 0;
};

// On the battle server: the task is to be done once.
class RepairBodyPartEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(RepairBodyPartEventArgs)
  int32_t PlayerId = 0;
  items::RepairTask RepairTask;
};

}  // namespace items
