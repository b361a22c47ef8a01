/*
 * Describes the interaction ids and the events of timed operations to the engine's type system.
 * Each id is paired with a text name, and each event is registered with its base class.
 */
#include "items/events/ContinuousOperationEvents.h"

#include "engine/types/TypeBuilder.h"

namespace items {

// The names repeat the enumerators' spelling; a new enumerator needs its own line here, or the
// description lacks it.
void Describe(engine::TypeBuilder<InteractionId>& t) {
  using enum InteractionId;
  t.Value("Default", Default);
  t.Value("LoadCartridges", LoadCartridges);
  t.Value("Repair", Repair);
  t.Value("Reloading", Reloading);
  t.Value("ReloadingMagazine", ReloadingMagazine);
  t.Value("UnloadCartridges", UnloadCartridges);
  t.Value("DissectBody", DissectBody);
  t.Value("ClimbLadder", ClimbLadder);
  t.Value("InspectDroppedItem", InspectDroppedItem);
  t.Value("InspectBody", InspectBody);
  t.Value("InspectContainer", InspectContainer);
  t.Value("DissectItem", DissectItem);
  t.Value("RepairJammed", RepairJammed);
  t.Value("RepairLeaking", RepairLeaking);
  t.Value("RepairItem", RepairItem);
}

// Registers the base alone; fields such as OperationId are not described.
void ContinuousOperationStartedEventArgs::Describe(engine::TypeBuilder<ContinuousOperationStartedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ContinuousOperationChangedEventArgs::Describe(engine::TypeBuilder<ContinuousOperationChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ContinuousOperationFinishedEventArgs::Describe(engine::TypeBuilder<ContinuousOperationFinishedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace items
