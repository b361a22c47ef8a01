#pragma once

#include <cstdint>
#include <functional>

#include "core/utils/StateMachine.h"
#include "engine/scope/EntryPoints.h"
#include "engine/types/TypeInfo.h"

namespace core {

class ConfigVarManager;

// Prevents the screen from sleeping while the player uses it or a gamepad, for a while after that, and while
// ForceNoSleep is on.
class ScreenSleepManager final : public engine::ITickable {
 public:
  enum class State : uint8_t { Normal, SystemSettings, NoSleep };
  friend void Describe(engine::TypeBuilder<State>& t);

  struct Device {
    std::function<bool()> HasInput;            // whether the player uses any device in this frame
    std::function<void(bool)> SetNeverSleeps;  // false: the system's settings apply
  };

  static void RegisterConfigVars(ConfigVarManager& vars);

  explicit ScreenSleepManager(Device device);

  void Tick() override;

  // Used during loading screens.
  void ForceNoSleep(bool value);
  void SetNeverSleeps(bool value) const { _device.SetNeverSleeps(value); }

 private:
  const Device _device;
  StateMachine<State> _stateMachine{"ScreenSleepManager"};
  double _lastInputTime = 0;  // seconds since the start
  bool _hadInputInThisFrame = false;
};

}  // namespace core
