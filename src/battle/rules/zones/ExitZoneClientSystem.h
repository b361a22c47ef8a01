#pragma once

#include <optional>

#include "battle/rules/zones/ExitZones.h"

namespace battle {

// For clients: knows which exits the player may use, as the server's messages say, and how long the player still has to
// stay in the current exit. That time is only for display: the server measures its own.
class ExitZoneClientSystem final : public engine::System {
 public:
  ENGINE_TYPE(ExitZoneClientSystem)
  static void Place(engine::SystemPlace& p);

  // Seconds; nothing while the player is in no open exit.
  std::optional<float> GetTimeToExit() const { return _timeToExit; }

 private:
  void OnCreate() override;
  void OnUpdate() override;
  engine::Entity FindZone(int32_t uniqueId) const;  // null for an unknown id
  void SetOpen(engine::Entity zone, bool isOpen);
  bool IsPlayerInside(engine::Entity zone) const;

  engine::EntityQuery _assigned;
  engine::EntityQuery _changed;
  engine::EntityQuery _zones;
  engine::Entity _countdownZone;
  uint32_t _countdownStartTick = 0;
  std::optional<float> _timeToExit;
  engine::EntityQuery _beacons;  // visible while the exit is open for the player
};

}  // namespace battle
