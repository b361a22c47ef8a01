#pragma once

#include <optional>

#include "battle/rules/zones/ExitZones.h"

namespace battle {

// An event, as an entity of its own: the player is in an exit that isn't open, and has to hear why.
struct ExitZoneNotificationEvent {
  engine::Entity ExitZoneEntity;
};

// For clients: keeps the tags of the exits as the server's messages say, and knows how long the player still has to
// stay in the current exit. That time is only for display: the server measures its own.
class ExitZoneClientSystem final : public engine::System {
 public:
  ENGINE_TYPE(ExitZoneClientSystem)
  static void Place(engine::SystemPlace& p);

  // Seconds; nothing while the player is in no open exit. Goes on when the player walks straight into another one.
  std::optional<float> GetTimeToExit() const { return _timeToExit; }

 private:
  // On an open exit while the player is inside.
  struct ExitCountdown {
    uint32_t CountdownStartTick = 0;
  };

  void OnCreate() override;
  void OnUpdate() override;
  void HandleMessages();
  engine::Entity FindZone(int32_t uniqueId) const;  // null for an unknown id
  // Returns whether the exit is open for the player.
  bool SetStatus(engine::Entity zone, bool isActive, bool conditionsAreMet);
  bool ContainsLocalPlayer(engine::Entity zone) const;
  void UpdateCountdown();

  engine::EntityQuery _assigned;
  engine::EntityQuery _changed;
  engine::EntityQuery _zones;
  engine::EntityQuery _countdowns;
  std::optional<float> _timeToExit;
  float _shownDuration = 0;  // of the countdown that is shown
  uint32_t _shownStartTick = 0;
};

}  // namespace battle
