/*
 * Hides a location's highlights on the client while the local player stands in it, and shows them
 * again afterwards. Each update asks HasPlayerInLocation about every location that has a
 * highlight. Waypoints and ground markers have a flag to switch, but the attention marker has
 * none, so it is swapped for a component that holds its data.
 */
#include "battle/rules/zones/LocationHighlightUpdateSystem.h"

#include <algorithm>

#include "battle/rules/zones/Highlights.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;
using InsideLocation = engine::DynamicList<InsideTriggerZone>;

void LocationHighlightUpdateSystem::Describe(engine::TypeBuilder<LocationHighlightUpdateSystem>& t) {
  t.Base<engine::System>().Mark(net::kDisableInShelter);
}
void LocationHighlightUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client);
}

void LocationHighlightUpdateSystem::OnCreate() {
  _attentionMarkers =
      NewQuery().All<InsideLocation, Location>().Any<HighlightAttentionMarker, DisabledHighlightAttentionMarker>();
  _waypoints = NewQuery().All<InsideLocation, Location, HighlightWaypoint>();
  _zoneMarkers = NewQuery().All<InsideLocation, Location, HighlightZoneMarker>();
}

void LocationHighlightUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const auto* localPlayer = world.Single<net::LocalPlayerId>();
  // Without a local player, -1 stands in for the id, so that ordinary players inside don't hide
  // anything.
  const int32_t localPlayerId = localPlayer ? localPlayer->Value : -1;
  Each(_attentionMarkers, [&](Entity location) {
    const bool isInside = HasPlayerInLocation(localPlayerId, location);
    const auto* marker = world.Get<HighlightAttentionMarker>(location);
    const auto* disabled = world.Get<DisabledHighlightAttentionMarker>(location);
    // Which of the two components is present records the current state, so a swap is requested
    // only when it disagrees with isInside. The copy keeps the offset and ShowDistance for the way
    // back.
    if (isInside && marker) {
      Commands().Add(location, DisabledHighlightAttentionMarker{*marker});
      Commands().Remove<HighlightAttentionMarker>(location);
    } else if (!isInside && disabled) {
      Commands().Add(location, disabled->Data);
      Commands().Remove<DisabledHighlightAttentionMarker>(location);
    }
  });
  Each(_waypoints, [&](Entity location) {
    // Written on every update, so a value that other code gives Enabled on a location doesn't
    // last.
    world.Get<HighlightWaypoint>(location)->Enabled = !HasPlayerInLocation(localPlayerId, location);
  });
  Each(_zoneMarkers, [&](Entity location) {
    world.Get<HighlightZoneMarker>(location)->Enabled = !HasPlayerInLocation(localPlayerId, location);
  });
}

bool LocationHighlightUpdateSystem::HasPlayerInLocation(int32_t localPlayerId, Entity location) const {
  // The list is read without a check, so callers must pass entities from queries that require it.
  return std::ranges::any_of(*GetWorld().Get<InsideLocation>(location), [&](const InsideTriggerZone& inside) {
    const auto* player = GetWorld().Get<net::PlayerId>(inside.Entity);
    return player && player->Value == localPlayerId;
  });
}

}  // namespace battle
