#pragma once

#include "battle/rules/state/TriggerZone.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {

// Switches off the highlights of a location while the player is inside.
class LocationHighlightUpdateSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(LocationHighlightUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  bool HasPlayerInLocation(int32_t localPlayerId, engine::Entity location) const;

  engine::EntityQuery _attentionMarkers, _waypoints, _zoneMarkers;
};

}  // namespace battle
