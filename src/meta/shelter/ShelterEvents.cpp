/*
 * Describes the shelter's events to the type system, mostly with nothing but their base class. No
 * fields are registered here, so the Status that InventoryManagerUtils reads from an upgrade event
 * comes from the object itself.
 */
#include "meta/shelter/ShelterEvents.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void ShelterModuleChangedEventArgs::Describe(engine::TypeBuilder<ShelterModuleChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ApplyBoostBuildingCheatEventArgs::Describe(engine::TypeBuilder<ApplyBoostBuildingCheatEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ShelterModuleUpgradeEventArgs::Describe(engine::TypeBuilder<ShelterModuleUpgradeEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ShelterModuleItemsSentEventArgs::Describe(engine::TypeBuilder<ShelterModuleItemsSentEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void MoveItemsToInventoryAfterSessionEventArgs::Describe(
    engine::TypeBuilder<MoveItemsToInventoryAfterSessionEventArgs>& t) {
  // Unlike the others, it has a type id and derives from the base for scripting events.
  t.TypeId("MoveItemsToInventoryAfterSessionEventArgs").Base<core::ScriptingGameEventArgs>();
}

}  // namespace meta
