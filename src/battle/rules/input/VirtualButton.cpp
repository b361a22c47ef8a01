/*
 * Counts the ticks for which a press by the game is still sent. RegisterConfigVars must run before
 * the count is read.
 */
#include "battle/rules/input/VirtualButton.h"

#include "core/config/ConfigVarManager.h"

namespace battle {

namespace {

core::ConfigVar* _actionRepeatCount;

}

void VirtualButton::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_actionRepeatCount, {"input.action_repeat_count", "5", "Number of repeats for Action button"});
}

int32_t VirtualButton::RepeatCount() {
  return _actionRepeatCount->IntValue();
}

void VirtualButton::SetState(bool isPressed) {
  // Pressing a held button again keeps the rhythm of its pulses.
  if (isPressed != _isPressed) _pulseCount = 0;
  _isPressed = isPressed;
  _sentCount = 0;
}

bool VirtualButton::UpdateState(uint32_t tick) {
  if (!_isPressed) return false;
  if (tick == _lastTick) return _lastAnswer;
  const bool isPulse = _sendType == SendType::Pulse;
  _lastTick = tick;
  _lastAnswer = !isPulse || ++_pulseCount % 2 == 1;
  // With a count of 5, Normal answers true for 5 ticks; Pulse takes 10, alternately true and
  // false.
  if (++_sentCount >= RepeatCount() * (isPulse ? 2 : 1)) SetState(false);
  return _lastAnswer;
}

}  // namespace battle
