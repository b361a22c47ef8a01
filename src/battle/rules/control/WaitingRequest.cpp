#include "battle/rules/control/WaitingRequest.h"

#include <utility>

#include "battle/rules/input/VirtualButton.h"

namespace battle {

static constexpr uint32_t kWithIndex = Buttons::SelectEquipSlot | Buttons::FastRepair;
static constexpr uint32_t kRequests = kWithIndex | Buttons::FastThrow | Buttons::ChangeThrowable;

void WaitingRequest::Process(UserCommands& commands, uint32_t tick, Weapon::Action weaponAction) {
  const uint32_t held = commands.Buttons.GetAll();
  const uint32_t pressed = held & ~std::exchange(_held, held);
  const bool isReloading = IsReloading(weaponAction) || IsWaitingForAnotherCartridge(weaponAction);
  _endsReload = isReloading && (_endsReload || (pressed & (kRequests | Buttons::Sprint)) != 0);
  if (weaponAction == Weapon::Action::Idle) {
    if ((pressed & kRequests) != 0) _requested = 0;  // the player has pressed the button: nothing to repeat
    if (_requested != 0) Send(commands, tick);
    return;
  }
  if (isReloading && (pressed & Buttons::Fire) != 0) _requested = 0;  // the player wants to shoot with this weapon
  const bool canReloadAfterwards = !isReloading && _requested == 0;
  if (const uint32_t request = pressed & (canReloadAfterwards ? kRequests | Buttons::Reload : kRequests)) {
    _requested = request;
    _actionIndex = commands.ActionIndex;
    _sentTick = 0;
  }
  // The character has to see the button go down afterwards, even if the player still holds it.
  commands.Buttons.SetPressed(_requested, false);
}

void WaitingRequest::Send(UserCommands& commands, uint32_t tick) {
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
