/*
 * Describes the repair strategy types, the strategy, the task and its event to the type system,
 * pairing each described member with a text name. The names are separate literals, so renaming a
 * member in C++ leaves its text unchanged.
 */
#include "items/damage/RepairTask.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void Describe(engine::TypeBuilder<RepairStrategyType>& t) {
  using enum RepairStrategyType;
  t.Value("BodyPart", BodyPart);
  t.Value("BodyStatus", BodyStatus);
  t.Value("FullRepair", FullRepair);
  t.Value("Interrupt", Interrupt);
  t.Value("SimultaneousFullRepair", SimultaneousFullRepair);
  t.Value("AutoRepair", AutoRepair);
}

void RepairStrategy::Describe(engine::TypeBuilder<RepairStrategy>& t) {
  t.TypeId("RepairStrategy");
  t.Field("StrategyType", &RepairStrategy::StrategyType);
  t.Field("Status", &RepairStrategy::Status);
  t.Field("ItemId", &RepairStrategy::ItemId);
  t.Field("BodyPartId", &RepairStrategy::BodyPartId);
}

void RepairTask::Describe(engine::TypeBuilder<RepairTask>& t) {
  t.TypeId("RepairTask");
  t.Field("BodyPartId", &RepairTask::BodyPartId);
  t.Field("RepeatCount", &RepairTask::RepeatCount);
  t.Field("ItemId", &RepairTask::ItemId);
  t.Field("Status", &RepairTask::Status);
  t.Field("Health", &RepairTask::Health);
  t.Field("Duration", &RepairTask::Duration);
  t.Field("ChargesCost", &RepairTask::ChargesCost);
}

// Names only the base class: PlayerId and RepairTask aren't described as fields here, unlike the
// members of the two records above.
void RepairBodyPartEventArgs::Describe(engine::TypeBuilder<RepairBodyPartEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace items
