#pragma once

#include <cstdint>

#include "core/wire/AbstractOperation.h"
#include "engine/entity/System.h"

namespace net {
struct GameTime;
}

namespace battle {

// The clock of a raid, a singleton of its worlds. The server's game mode sets it, and that of a client when the server
// says so.
struct BattleSessionTimer {
  uint32_t StartTick = 0;
  float Duration = 0;  // seconds, as the next one
  float TimeLeft = 0;

  // Never negative.
  void UpdateTimeLeft(const net::GameTime& time);
};

class BattleSessionTimerUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(BattleSessionTimerUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
};

// From the server: how long the raid lasts, and since when.
class SetRaidTimerMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(SetRaidTimerMessage)
  uint32_t StartTick = 0;
  float Duration = 0;  // seconds
};

}  // namespace battle
