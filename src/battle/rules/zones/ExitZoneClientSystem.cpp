#include "battle/rules/zones/ExitZoneClientSystem.h"

#include <algorithm>

#include "battle/rules/zones/TriggerZone.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/entity/World.h"
#include "engine/replication/RemoteCall.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

void ExitZoneClientSystem::Describe(engine::TypeBuilder<ExitZoneClientSystem>& t) {
  t.Base<engine::System>();
}
void ExitZoneClientSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("TriggerZoneUpdateSystem").On(engine::WorldKind::Client);
  p.Requires<net::GlobalGameTime>();
}

void ExitZoneClientSystem::OnCreate() {
  _assigned = NewQuery().All<ExitZoneAssignedMessage, engine::ReceivedFrom>();
  _changed = NewQuery().All<ExitZoneStatusChangedMessage, engine::ReceivedFrom>();
  _zones = NewQuery().All<ExitZone>();
  _beacons = NewQuery().All<ExitZone, HybridCompanionLink>();
}

void ExitZoneClientSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_assigned, [&](Entity entity) {
    const ExitZoneAssignedMessage message = *world.Get<ExitZoneAssignedMessage>(entity);
    const Entity zone = FindZone(message.UniqueId);
    if (!zone) return;  // the map isn't there yet
    world.Destroy(entity);
    ExitZone& exit = *world.Get<ExitZone>(zone);
    exit.TimeToExit = message.TimeToExit;
    exit.MainExit = message.MainExit;
    exit.ActiveZoneHighlightItemTemplateId = message.ActiveZoneHighlightItemTemplateId;
    exit.DisabledZoneHighlightItemTemplateId = message.DisabledZoneHighlightItemTemplateId;
    world.Add(zone, ExitZoneAssignedTag());
    SetOpen(zone, message.Active && message.ConditionsAreMet);
  });
  Each(_changed, [&](Entity entity) {
    const ExitZoneStatusChangedMessage message = *world.Get<ExitZoneStatusChangedMessage>(entity);
    const Entity zone = FindZone(message.UniqueId);
    if (!zone) return;
    world.Destroy(entity);
    SetOpen(zone, message.Active && message.ConditionsAreMet);
  });

  Each(_beacons, [&](Entity zone) {
    if (engine::SceneObject* beacon = FindCompanion(world, zone)) beacon->SetActive(world.Has<ExitZoneActiveTag>(zone));
  });

  Entity current;
  Each(_zones, [&](Entity zone) {
    if (!current && IsPlayerInside(zone)) current = zone;
  });
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  if (current != _countdownZone) _countdownStartTick = time.Tick;
  _countdownZone = current;
  _timeToExit.reset();
  if (current)
    _timeToExit =
        std::max(world.Get<ExitZone>(current)->TimeToExit - time.DurationSinceTick(_countdownStartTick), 0.0f);
}

Entity ExitZoneClientSystem::FindZone(int32_t uniqueId) const {
  Entity found;
  Each(_zones, [&](Entity zone) {
    if (GetWorld().Get<ExitZone>(zone)->UniqueId == uniqueId) found = zone;
  });
  return found;
}

void ExitZoneClientSystem::SetOpen(Entity zone, bool isOpen) {
  if (!isOpen) return GetWorld().Remove<ExitZoneActiveTag>(zone);
  GetWorld().Add(zone, ExitZoneActiveTag());
  GetWorld().Add(zone,
                 HybridCompanionAssetTemplate{TransformationCopyType::EntityToSceneObject, "Gameplay/ExitBeacon"});
}

bool ExitZoneClientSystem::IsPlayerInside(Entity zone) const {
  const engine::World& world = GetWorld();
  const auto* inside = world.Get<engine::DynamicList<InsideTriggerZone>>(zone);
  if (!inside || !world.Has<ExitZoneAssignedTag>(zone) || !world.Has<ExitZoneActiveTag>(zone)) return false;
  return std::ranges::any_of(
      *inside, [&](const InsideTriggerZone& one) { return world.Has<net::UnderPlayerControlTag>(one.Entity); });
}

}  // namespace battle
