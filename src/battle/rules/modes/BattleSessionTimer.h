#pragma once

#include <cstdint>

#include "core/wire/AbstractOperation.h"
#include "engine/entity/System.h"

namespace net {
struct GameTime;
}

namespace battle {

// The clock of a raid, a singleton of its worlds. The server's game mode sets it, and sends it to clients in a
// SetRaidTimerMessage.
struct BattleSessionTimer {
  uint32_t StartTick = 0;
  float Duration = 0;  // both fields are in seconds
  float TimeLeft = 0;

  // The time left never gets negative.
  void UpdateTimeLeft(const net::GameTime& time);
};

class BattleSessionTimerUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(BattleSessionTimerUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
};

// From the server: when the raid began, and how long it lasts.
class SetRaidTimerMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(SetRaidTimerMessage)
  uint32_t StartTick = 0;
  float Duration = 0;  // seconds
};

}  // namespace battle
