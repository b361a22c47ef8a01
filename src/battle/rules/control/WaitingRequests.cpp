#include "battle/rules/control/WaitingRequests.h"

#include <utility>

#include "battle/rules/input/VirtualButton.h"

namespace battle {

static constexpr uint32_t kWithIndex = Buttons::SelectEquipSlot | Buttons::FastRepair;
static constexpr uint32_t kRequests = kWithIndex | Buttons::FastThrow | Buttons::ChangeThrowable;

void WaitingRequests::Process(UserCommands& commands, uint32_t tick, const InputReadback& readback) {
  const uint32_t held = commands.Buttons.GetAll();
  const uint32_t pressed = held & ~std::exchange(_held, held);
  const bool isReloading = IsReloading(readback.WeaponAction) || IsWaitingForAnotherCartridge(readback.WeaponAction);
  if (!isReloading) _endsReload = false;
  const uint32_t possible = isReloading ? 0 : readback.ChangesItem ? Buttons::SelectEquipSlot : kRequests;
  if ((pressed & possible) != 0) _requested = 0;  // the player has pressed the button: nothing to repeat
  if (possible == kRequests) {
    if (_requested != 0) Send(commands, tick);
    return;
  }
  if ((pressed & Buttons::Fire) != 0) _requested = 0;  // the player wants to shoot with this weapon
  if (const uint32_t request = pressed & ~possible & kRequests) {
    _requested = request;
    _actionIndex = commands.ActionIndex;
    _sentTick = 0;
  }
  _endsReload |= isReloading && (pressed & (kRequests | Buttons::Sprint)) != 0;
  // The character has to see the button go down once it can act, even if the player still holds it.
  commands.Buttons.SetPressed(_requested, false);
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
