/*
 * Switches the local player's movement and look input off and on as the character enters and
 * leaves active zones. The authoring component turns its flags into a DisableInputZone, and
 * InjectFrom collects the zones that start active. Later calls only edit _activeZones; the next
 * OnUpdate acts on the change. The two disabled flags carry the state from one update to the next,
 * so input is switched on transitions and not in each update.
 */
#include "battle/rules/control/DisableInputZones.h"

#include <algorithm>

#include "battle/rules/control/SampleUserInputSystem.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/state/TriggerZone.h"
#include "engine/bridge/Conversion.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;

void DisableInputZoneAuthoring::Describe(engine::TypeBuilder<DisableInputZoneAuthoring>& t) {
  t.Base<Component>();
  t.Field("_disableMovement", &DisableInputZoneAuthoring::_disableMovement);
  t.Field("_disableLooking", &DisableInputZoneAuthoring::_disableLooking);
  t.Field("_enabledAtStart", &DisableInputZoneAuthoring::_enabledAtStart);
}
void DisableInputZoneAuthoring::Convert(engine::ConvertContext& context) {
  context.Add(DisableInputZone{_disableMovement, _disableLooking, _enabledAtStart});
}

void DisableInputZoneUpdateSystem::Describe(engine::TypeBuilder<DisableInputZoneUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void DisableInputZoneUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("TriggerZoneUpdateSystem").On(engine::WorldKind::Client).NeedsServices();
}

void DisableInputZoneUpdateSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
  // OnUpdate relies on both pointers, so injection has to come before the first update.
  _sampleUserInputSystem = GetWorld().Find<SampleUserInputSystem>();
  // Collected here, not in OnCreate: the map is loaded after the world is created, but before the services are
  // injected.
  Each(_zones, [this](Entity zone) {
    if (GetWorld().Get<DisableInputZone>(zone)->ActiveAtStart) _activeZones.push_back(zone);
  });
}

void DisableInputZoneUpdateSystem::OnCreate() {
  _zones = NewQuery().All<TriggerZone, DisableInputZone>();
  RunWhile(_zones);
}

void DisableInputZoneUpdateSystem::ActivateTriggerZone(int32_t id) {
  const std::vector<Entity> zones = _zones.ToList();
  const auto found =
      std::ranges::find(zones, id, [this](Entity zone) { return GetWorld().Get<TriggerZone>(zone)->Id; });
  // An unknown id changes nothing, and a zone that is already active is not listed twice.
  if (found != zones.end() && std::ranges::find(_activeZones, *found) == _activeZones.end())
    _activeZones.push_back(*found);
}

void DisableInputZoneUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const Entity character = _battleSession->GetPlayerEntity(_battleSession->GetLocalPlayerId());
  const DisableInputZone* zone = FindZoneAround(character);
  if (IsAnyInputDisabled()) {
    // If a zone that stops looking overlaps one that stops movement, walking from the first into
    // the second keeps only looking disabled.
    if (zone) return;
    // Enables both kinds, whichever the zone had disabled.
    _sampleUserInputSystem->EnableMoveInput();
    _sampleUserInputSystem->EnableLookInput();
    _isMovementDisabled = _isLookingDisabled = false;
  } else if (zone) {
    if (zone->DisableMovement) {
      if (auto* input = world.Get<LocomotionInput>(character)) {
        // Clears the movement already sampled, so that the last velocity does not carry on once
        // sampling stops.
        input->InputVelocity = {};
        input->MoveSpeed = 0;
      }
      _sampleUserInputSystem->DisableMoveInput();
    }
    if (zone->DisableLooking) _sampleUserInputSystem->DisableLookInput();
    _isMovementDisabled = zone->DisableMovement;
    _isLookingDisabled = zone->DisableLooking;
  }
}

// Returns the first active zone in query order that contains the character, so overlapping zones
// are not combined. The pointer leads into the world's component data and is meant for use within
// the update.
const DisableInputZone* DisableInputZoneUpdateSystem::FindZoneAround(Entity character) const {
  const engine::World& world = GetWorld();
  for (const Entity zone : _zones.ToList()) {
    const auto* inside = world.Get<engine::DynamicList<InsideTriggerZone>>(zone);
    if (inside && std::ranges::find(_activeZones, zone) != _activeZones.end() &&
        InsideTriggerZone::IndexOf(*inside, character) != -1)
      return world.Get<DisableInputZone>(zone);
  }
  return nullptr;
}

}  // namespace battle
