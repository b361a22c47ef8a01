/*
 * Compares the entities that overlap each zone with the list of those already inside, and turns
 * the differences into enter and leave events. The list on the zone entity is the memory between
 * ticks and is edited directly, while events are entities of their own, created and destroyed
 * through the command buffer. The overlap is filled for one zone and then read by the removing and
 * the adding step, so one zone has to be finished before the next begins.
 */
#include "battle/rules/zones/TriggerZoneUpdateSystem.h"

#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::DynamicList;
using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("TriggerZoneUpdateSystem");

}

void TriggerZoneUpdateSystem::Describe(engine::TypeBuilder<TriggerZoneUpdateSystem>& t) {
  t.Base<engine::System>();
}
void TriggerZoneUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup")
      .On(engine::WorldKind::Client, engine::WorldKind::Server)
      .Requires<net::GlobalGameTime>();
}

void TriggerZoneUpdateSystem::OnCreate() {
  _events = NewQuery().Any<EnterTriggerZoneEvent, LeaveTriggerZoneEvent>();
  _destroyedZones = NewQuery().All<DynamicList<InsideTriggerZone>>().None<TriggerZone>();
  _zones = NewQuery().All<TriggerZone, DynamicList<InsideTriggerZone>>();
}

void TriggerZoneUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  // The query sees just the events that exist already, so those recorded further down are left for
  // the next update.
  Each(_events, [&](Entity event) { Commands().Destroy(event); });
  // Here the TriggerZone is gone but its list is still there. Everybody on it gets a leave event
  // with an empty zone entity, and removing the list then takes the entity out of this query.
  Each(_destroyedZones, [&](Entity zone) {
    for (const InsideTriggerZone& inside : *world.Get<DynamicList<InsideTriggerZone>>(zone))
      Commands().Add(Commands().Create(), LeaveTriggerZoneEvent{{}, inside.Entity, inside.LocationId});
    Commands().Remove<DynamicList<InsideTriggerZone>>(zone);
  });
  Each(_zones, [this](Entity zone) { Update(zone); });
}

void TriggerZoneUpdateSystem::Update(Entity triggerZoneEntity) {
  engine::World& world = GetWorld();
  const TriggerZone& triggerZone = *world.Get<TriggerZone>(triggerZoneEntity);
  TriggerZoneUtils::GetOverlapEntitiesWithDistances(world, triggerZone, engine::PoseOf(world, triggerZoneEntity),
                                                    _currentOverlap);
  auto& insideTriggerZones = *world.Get<DynamicList<InsideTriggerZone>>(triggerZoneEntity);
  RemoveNotFoundEntities(triggerZoneEntity, triggerZone, insideTriggerZones);
  AddNewEntities(triggerZoneEntity, triggerZone, insideTriggerZones);
}

void TriggerZoneUpdateSystem::RemoveNotFoundEntities(Entity triggerZoneEntity, const TriggerZone& triggerZone,
                                                     DynamicList<InsideTriggerZone>& insideTriggerZones) {
  // The index moves on only when an entry stays, since RemoveAt brings the next entry to the same
  // place. The entry is copied first because the event needs it after the removal.
  for (int i = 0; i < insideTriggerZones.Count();) {
    const InsideTriggerZone inside = insideTriggerZones[i];
    const float* distance = _currentOverlap.Distances.Find(inside.Entity);
    // With radius 5, an entity in the box at distance 6 has left; with radius 0, being in the
    // overlap is enough.
    if (distance && (triggerZone.TriggerRadius == 0 || *distance < triggerZone.TriggerRadius)) {
      ++i;
      continue;
    }
    insideTriggerZones.RemoveAt(i);
    if (triggerZone.GenerateEvents)
      Commands().Add(Commands().Create(), LeaveTriggerZoneEvent{triggerZoneEntity, inside.Entity, inside.LocationId});
    if (TriggerZoneUtils::IsDebugLogEnabled())
      kLog.Info("[TriggerZone] Entity {0} exit trigger zone", inside.Entity.index);
  }
}

void TriggerZoneUpdateSystem::AddNewEntities(Entity triggerZoneEntity, const TriggerZone& triggerZone,
                                             DynamicList<InsideTriggerZone>& insideTriggerZones) {
  const auto* location = GetWorld().Get<Location>(triggerZoneEntity);
  // -1 stands for a zone without a Location. The id is kept in the list entry, so the leave event
  // can name the location even when the zone is gone.
  const int32_t locationId = location ? location->Id : -1;
  const uint32_t tick = GetWorld().Single<net::GlobalGameTime>()->Time.Tick;
  for (const auto& [entity, distance] : _currentOverlap.Distances) {
    // Entities already on the list keep their first EntranceTick and cause no second enter event.
    if (InsideTriggerZone::IndexOf(insideTriggerZones, entity) != -1) continue;
    if (triggerZone.TriggerRadius != 0 && distance > triggerZone.TriggerRadius) continue;
    insideTriggerZones.Add({.Entity = entity, .LocationId = locationId, .EntranceTick = tick});
    if (triggerZone.GenerateEvents)
      Commands().Add(Commands().Create(), EnterTriggerZoneEvent{triggerZoneEntity, entity, locationId});
    if (TriggerZoneUtils::IsDebugLogEnabled())
      kLog.Info("[TriggerZone] Entity {0} enter trigger zone within distance {1}", entity.index, distance);
  }
}

}  // namespace battle
