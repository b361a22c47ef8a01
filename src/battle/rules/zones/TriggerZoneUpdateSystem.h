#pragma once

#include "battle/rules/state/TriggerZone.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {

// Finds the entities inside each trigger zone, in every tick. The lists change at once, the events follow a tick later.
class TriggerZoneUpdateSystem final : public net::SystemBaseWithCommandBuffer<engine::BeginSimulationPoint> {
 public:
  ENGINE_TYPE(TriggerZoneUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Update(engine::Entity triggerZoneEntity);
  void RemoveNotFoundEntities(engine::Entity triggerZoneEntity, const TriggerZone& triggerZone,
                              engine::DynamicList<InsideTriggerZone>& insideTriggerZones);
  void AddNewEntities(engine::Entity triggerZoneEntity, const TriggerZone& triggerZone,
                      engine::DynamicList<InsideTriggerZone>& insideTriggerZones);

  engine::EntityQuery _events, _destroyedZones, _zones;
  TriggerZoneUtils::Overlap _currentOverlap;  // with the zone that is updated now
};

}  // namespace battle
