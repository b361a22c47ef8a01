#pragma once

#include <optional>

#include "battle/rules/zones/ExitZones.h"

namespace battle {

// On clients: knows which exits the player may use, as the server says, and how long he still has to stay in the one
// where he is. The server has a clock of its own; this one is to be looked at.
class ExitZoneClientSystem final : public engine::System {
 public:
  ENGINE_TYPE(ExitZoneClientSystem)
  static void Place(engine::SystemPlace& p);

  // In seconds; nothing while he isn't on his way out.
  std::optional<float> GetTimeToExit() const { return _timeToExit; }

 private:
  void OnCreate() override;
  void OnUpdate() override;
  engine::Entity FindZone(int32_t uniqueId) const;  // null when there is none
  void SetOpen(engine::Entity zone, bool isOpen);
  bool IsPlayerInside(engine::Entity zone) const;

  engine::EntityQuery _assigned;
  engine::EntityQuery _changed;
  engine::EntityQuery _zones;
  engine::Entity _countdownZone;
  uint32_t _countdownStartTick = 0;
  std::optional<float> _timeToExit;
  engine::EntityQuery _beacons;  // seen while the exit is open for him
};

}  // namespace battle
