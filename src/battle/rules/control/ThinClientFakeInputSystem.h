#pragma once

#include "battle/rules/state/UserCommands.h"
#include "engine/entity/System.h"

namespace battle {

// Plays for the additional clients of a process, which have no screen: their characters walk to and fro, and jump and
// shoot now and then. Such clients keep no copies of characters, so the commands lie on the connection.
class ThinClientFakeInputSystem final : public engine::System {
 public:
  ENGINE_TYPE(ThinClientFakeInputSystem)
  static void Place(engine::SystemPlace& p);

  struct State {
    float LookYaw = 0;      // degrees
    int32_t ShotTimer = 0;  // all timers count commands
    int32_t JumpTimer = 0;
    int32_t MoveTimer = 0;
    bool MoveForward = true;
  };

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _connections;
};

}  // namespace battle
