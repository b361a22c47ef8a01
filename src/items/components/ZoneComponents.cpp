/*
 * Registers the trigger zone, location and exit zone components, each together with the record
 * that holds its values. A component exposes only `_data`, and its getters read straight through
 * that pointer, so it must be set before they are called.
 */
#include "items/components/ZoneComponents.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void TriggerZoneComponentData::Describe(engine::TypeBuilder<TriggerZoneComponentData>& t) {
  t.Field("Size", &TriggerZoneComponentData::Size);
  // Moves the zone's centre away from the item; with an offset of zero, the zone is centred on the
  // item itself.
  t.Field("Offset", &TriggerZoneComponentData::Offset);
}
void TriggerZoneComponent::Describe(engine::TypeBuilder<TriggerZoneComponent>& t) {
  t.TypeId("TriggerZoneComponent").Base<AbstractItemComponent>();
  t.Field("_data", &TriggerZoneComponent::_data);
}

void LocationComponentData::Describe(engine::TypeBuilder<LocationComponentData>& t) {
  t.Field("LocationId", &LocationComponentData::LocationId);
}
void LocationComponent::Describe(engine::TypeBuilder<LocationComponent>& t) {
  t.TypeId("LocationComponent").Base<AbstractItemComponent>();
  t.Field("_data", &LocationComponent::_data);
}

void ExitZoneComponentData::Describe(engine::TypeBuilder<ExitZoneComponentData>& t) {
  t.Field("TimeToExit", &ExitZoneComponentData::TimeToExit);
  // This template and the next are a pair: one marks the open exit, the other the closed one.
  t.Field("ActiveHighlightItemTemplateId", &ExitZoneComponentData::ActiveHighlightItemTemplateId);
  t.Field("DisabledHighlightItemTemplateId", &ExitZoneComponentData::DisabledHighlightItemTemplateId);
}

void ExitZoneComponent::Describe(engine::TypeBuilder<ExitZoneComponent>& t) {
  t.TypeId("ExitZoneComponent").Base<AbstractItemComponent>();
  t.Field("_data", &ExitZoneComponent::_data);
}

}  // namespace items
