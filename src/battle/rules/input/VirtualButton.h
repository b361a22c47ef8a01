#pragma once

#include <cstdint>

namespace core {
class ConfigVarManager;
}

namespace battle {

// A button that the game itself presses. It stays pressed for so many ticks that the server receives it even when
// packets are lost, and is then released.
class VirtualButton {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  // For how many ticks a single press is sent.
  static int32_t RepeatCount();

  enum class SendType : int32_t {
    Normal = 0,
    Pulse = 1  // released and pressed again on every second tick
  };

  explicit VirtualButton(SendType sendType = SendType::Normal) : _sendType(sendType) {}

  bool IsPressed() const { return _isPressed; }
  // Starts the count of ticks anew: calling it in every tick keeps the button pressed.
  void SetState(bool isPressed);
  // Whether the button is pressed in the command of that tick. The same tick always gives the same result.
  bool UpdateState(uint32_t tick);

 private:
  const SendType _sendType;
  bool _isPressed = false;
  uint32_t _lastTick = 0;
  bool _lastAnswer = false;
  int32_t _sentCount = 0;
  int32_t _pulseCount = 0;
};

}  // namespace battle
