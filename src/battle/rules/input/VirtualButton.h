#pragma once

#include <cstdint>

namespace core {
class ConfigVarManager;
}

namespace battle {

// A button that the game itself presses. It is sent on so many ticks that the server hears of it whatever is lost on
// the way, and then released.
class VirtualButton {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  // On how many ticks something that is done once is sent.
  static int32_t RepeatCount();

  enum class SendType : int32_t {
    Normal = 0,
    Pulse = 1  // pressed anew on every second tick
  };

  explicit VirtualButton(SendType sendType = SendType::Normal) : _sendType(sendType) {}

  bool IsPressed() const { return _isPressed; }
  // The ticks count from here on: who sets it all the time keeps it going.
  void SetState(bool isPressed);
  // Whether it is pressed in the command of that tick. The same tick gets the same answer.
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
