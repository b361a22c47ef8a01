#include "battle/rules/control/WaitingRequests.h"

#include <utility>

#include "battle/rules/input/VirtualButton.h"

namespace battle {

static constexpr uint32_t kWithIndex = Buttons::SelectEquipSlot | Buttons::FastRepair;
static constexpr uint32_t kRequests = kWithIndex | Buttons::FastThrow | Buttons::ChangeThrowable;

// Returns the buttons that do nothing yet.
static uint32_t GetWaitingButtons(const InputReadback& readback) {
  using enum Weapon::Action;
  const Weapon::Action action = readback.WeaponAction;
  if (IsReloading(action) || IsWaitingForAnotherCartridge(action)) return kRequests;
  if (readback.ChangesItem) return kRequests & ~Buttons::SelectEquipSlot;
  return action == Attack || action == Charge || action == WaitForTriggerRelease ? Buttons::Reload : 0;
}

void WaitingRequests::Process(UserCommands& commands, uint32_t tick, const InputReadback& readback) {
  const uint32_t held = commands.Buttons.GetAll();
  const uint32_t pressed = held & ~std::exchange(_held, held);
  const uint32_t mustWait = GetWaitingButtons(readback);
  // The player wants to shoot with this weapon.
  if ((pressed & Buttons::Fire) != 0 && (_requested & mustWait) != 0) _requested = 0;
  // The button needn't wait: nothing to repeat.
  if ((pressed & kRequests & ~mustWait) != 0) _requested = 0;
  if (const uint32_t request = pressed & mustWait) {
    _requested = request;
    _actionIndex = commands.ActionIndex;
    _sentTick = 0;
  }
  const bool isReloading = mustWait == kRequests;
  _endsReload = isReloading && (_endsReload || (pressed & (kRequests | Buttons::Sprint)) != 0);
  // The character has to see the button go down afterwards, even if the player still holds it.
  if ((_requested & mustWait) != 0)
    commands.Buttons.SetPressed(_requested, false);
  else if (_requested != 0)
    Send(commands, tick);
}

void WaitingRequests::Send(UserCommands& commands, uint32_t tick) {
  if (_sentTick == 0) _sentTick = tick;
  const bool isOver = tick - _sentTick >= static_cast<uint32_t>(VirtualButton::RepeatCount());
  if (isOver || commands.Buttons.IsPressed(Buttons::Action)) {
    _requested = 0;
    return;
  }
  if ((_requested & kWithIndex) != 0) {
    commands.Buttons.SetPressed(kWithIndex, false);
    commands.ActionIndex = _actionIndex;
  }
  commands.Buttons.SetPressed(_requested, true);
}

}  // namespace battle
