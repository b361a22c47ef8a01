/*
 * Turns the trigger zones' enter and leave events into location events for the event manager.
 * OnUpdate handles all entries first and then the departures, which it checks against the zones'
 * current lists of who is inside. HandleEvent is the common last step and drops what doesn't
 * concern a player.
 */
#include "battle/rules/zones/LocationZoneServerSystem.h"

#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/TriggerZone.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;
using meta::LocationInteractionType;

void LocationZoneServerSystem::Describe(engine::TypeBuilder<LocationZoneServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void LocationZoneServerSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("TriggerZoneUpdateSystem").On(engine::WorldKind::Server).NeedsServices();
}

void LocationZoneServerSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_eventManager);
}

void LocationZoneServerSystem::OnCreate() {
  _entered = NewQuery().All<EnterTriggerZoneEvent>();
  _gone = NewQuery().All<LeaveTriggerZoneEvent>();
  _locations = NewQuery().All<TriggerZone, Location, engine::DynamicList<InsideTriggerZone>>();
}

void LocationZoneServerSystem::OnUpdate() {
  Each(_entered, [this](Entity entity) {
    const auto& event = *GetWorld().Get<EnterTriggerZoneEvent>(entity);
    HandleEvent(event.LocationId, event.EnteredEntity, LocationInteractionType::Enter);
  });
  Each(_gone, [this](Entity entity) {
    const auto& event = *GetWorld().Get<LeaveTriggerZoneEvent>(entity);
    // Suppose zones A and B both belong to location 7. Whoever steps from A into B is still listed
    // in B, so nothing is published; leaving B as well publishes Leave for 7.
    if (!IsInLocation(event.LocationId, event.GoneEntity))
      HandleEvent(event.LocationId, event.GoneEntity, LocationInteractionType::Leave);
  });
}

bool LocationZoneServerSystem::IsInLocation(int32_t locationId, Entity entity) const {
  const engine::World& world = GetWorld();
  bool isInside = false;
  Each(_locations, [&](Entity zone) {
    // Zones that don't generate events are left out: they would hold back the Leave event of
    // someone who still stands in them.
    isInside |= world.Get<Location>(zone)->Id == locationId && world.Get<TriggerZone>(zone)->GenerateEvents &&
                InsideTriggerZone::IndexOf(*world.Get<engine::DynamicList<InsideTriggerZone>>(zone), entity) != -1;
  });
  return isInside;
}

void LocationZoneServerSystem::HandleEvent(int32_t locationId, Entity interactEntity,
                                           LocationInteractionType interactionType) {
  const engine::World& world = GetWorld();
  // A zone without a location reports -1. Whatever passes this check must have a PlayerId, because
  // it is dereferenced directly below.
  if (locationId == -1 || !world.Has<CharacterBase>(interactEntity) || world.Has<CharacterBotOwner>(interactEntity))
    return;
  _eventManager->Publish(
      meta::LocationInteractionEventArgs(world.Get<net::PlayerId>(interactEntity)->Value, locationId, interactionType));
}

}  // namespace battle
