/*
 * Turns two components that are set up on scene objects into entity data: the zone itself, and the
 * location id that TriggerZoneUpdateSystem reads from the zone's entity when something enters.
 */
#include "battle/rules/zones/TriggerZoneAuthoring.h"

#include "battle/rules/state/TriggerZone.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "engine/bridge/Conversion.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void TriggerZoneAuthoring::Describe(engine::TypeBuilder<TriggerZoneAuthoring>& t) {
  t.Base<Component>().Mark(engine::Requires::kOnePerObject);
  t.Field("_id", &TriggerZoneAuthoring::_id);
  t.Field("_generateEvents", &TriggerZoneAuthoring::_generateEvents);
  t.Field("_boxCenter", &TriggerZoneAuthoring::_boxCenter);
  t.Field("_boxSize", &TriggerZoneAuthoring::_boxSize);
  t.Field("_collidesWith", &TriggerZoneAuthoring::_collidesWith);
  t.Field("_checkStaticWorld", &TriggerZoneAuthoring::_checkStaticWorld);
  t.Field("_triggerWithinRadius", &TriggerZoneAuthoring::_triggerWithinRadius);
  t.Field("_triggerRadius", &TriggerZoneAuthoring::_triggerRadius);
}

// A zone whose radius is switched off gets radius 0, which the update system takes as no limit, so
// a _triggerRadius of 5 has no effect until _triggerWithinRadius is set. The box goes in as two
// corners: center (0, 1, 0) with size (2, 2, 2) spans (-1, 0, -1) to (1, 2, 1).
void TriggerZoneAuthoring::Convert(engine::ConvertContext& context) {
  TriggerZoneUtils::AddTriggerZone(
      context.World(), context.Target(),
      {.Id = _id,
       .TriggerRadius = _triggerWithinRadius ? _triggerRadius : 0,
       .OverlapBox = GetAabb(),
       .CollisionFilter = {.belongsTo = CollisionCategory::kZones, .collidesWith = _collidesWith},
       .CheckStaticWorld = _checkStaticWorld,
       .GenerateEvents = _generateEvents});
}

void LocationAuthoring::Describe(engine::TypeBuilder<LocationAuthoring>& t) {
  t.Base<Component>();
  t.Field("_locationId", &LocationAuthoring::_locationId);
}
void LocationAuthoring::Convert(engine::ConvertContext& context) {
  context.Add(Location{_locationId});
}

}  // namespace battle
