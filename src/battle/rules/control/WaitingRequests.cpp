#include "battle/rules/control/WaitingRequests.h"

#include <utility>

#include "battle/rules/input/VirtualButton.h"
#include "battle/rules/state/CharacterSettings.h"
#include "engine/replication/Ticks.h"

namespace battle {

static constexpr uint32_t kWithIndex = Buttons::SelectEquipSlot | Buttons::FastRepair;
static constexpr uint32_t kRequests = kWithIndex | Buttons::FastThrow | Buttons::ChangeThrowable;

// Returns the buttons that do nothing yet.
static uint32_t GetWaitingButtons(const InputReadback& readback) {
  if (readback.IsReloading()) return kRequests;
  if (readback.EndsWork || readback.IsWorking) return kRequests | Buttons::Reload;
  if (readback.ChangesItem) return (kRequests & ~Buttons::SelectEquipSlot) | Buttons::Reload;
  return readback.IsAttacking() ? kRequests | Buttons::Reload : 0;
}

void WaitingRequests::Process(UserCommands& commands, uint32_t tick, const InputReadback& readback, bool endsReload) {
  const uint32_t held = commands.Buttons.GetAll();
  uint32_t pressed = held & ~std::exchange(_held, held);
  // A reload that is asked for before a waiting shot has been fired comes after it.
  const uint32_t mustWait = GetWaitingButtons(readback) | (_shot.Button != 0 ? Buttons::Reload : 0);
  constexpr uint32_t kPatience = 20;  // ticks before the end of the character's work
  for (Request* request : {&_request, &_aim})
    if (readback.IsWorking && engine::IsNewer(tick, request->AskedTick + kPatience)) *request = {};
  // The key of the weapon in hand would put that one away, once it could.
  if ((pressed & mustWait & Buttons::SelectEquipSlot) != 0 && AwaitedSlot() != 0 &&
      commands.ActionIndex == readback.SlotInHand) {
    _request = {};
    _keepsWeapon = true;
  }
  _keepsWeapon = _keepsWeapon && (held & Buttons::SelectEquipSlot) != 0;
  if (_keepsWeapon) {
    pressed &= ~Buttons::SelectEquipSlot;
    commands.Buttons.SetPressed(Buttons::SelectEquipSlot, false);
  }
  // The player wants to shoot with the next weapon, whatever has been loaded into this one meanwhile.
  const bool isForNextWeapon = (pressed & Buttons::Fire) != 0 && LeavesEmptyWeapon();
  if (isForNextWeapon) pressed &= ~Buttons::Fire;
  // The player wants to shoot with this weapon.
  if ((pressed & Buttons::Fire) != 0 && (_request.Button & mustWait) != 0) _request = {};
  // The button needn't wait: nothing to repeat.
  if ((pressed & kRequests & ~mustWait) != 0) _request = {};
  if (_request.Button == Buttons::SelectEquipSlot && (pressed & Buttons::Reload) != 0) {
    _request.ReloadsAfter = true;
  } else if (const uint32_t request = pressed & mustWait) {
    _request = {.Button = request,
                .ActionIndex = commands.ActionIndex,
                .AskedTick = tick,
                .LeavesEmptyWeapon = readback.AmmoInClip == 0};
  }
  const bool isReloading = readback.IsReloading();
  const bool isNeeded = endsReload || (pressed & (kRequests | Buttons::Sprint | Buttons::Fire)) != 0;
  _endsReload = isReloading && (_endsReload || isNeeded);
  Continue(_request, (_request.Button & mustWait) != 0 || (_shot.Button != 0 && !LeavesEmptyWeapon()), commands, tick);

  // As long as this is true, the character would lower the sight at once.
  const bool mustWaitToAim =
      isReloading || readback.ChangesItem || readback.IsWorking || readback.IsInAir || _request.Button != 0;
  if ((pressed & Buttons::Sprint) != 0) _aim = {};
  // A second press doesn't call off the first one: it comes from a player who sees nothing happen.
  if (mustWaitToAim && (pressed & Buttons::AimingState) != 0 &&
      !ControlModes::IsAiming(readback.CurrentControlModeType))
    _aim = {.Button = Buttons::AimingState, .AskedTick = tick};
  Continue(_aim, mustWaitToAim, commands, tick);

  const bool mustWaitForMode = isReloading || readback.ChangesItem || readback.IsAttacking();
  if (mustWaitForMode && (pressed & Buttons::ChangeFireMode) != 0) _fireMode = {Buttons::ChangeFireMode};
  Continue(_fireMode, mustWaitForMode, commands, tick);

  const bool isReady = !readback.LoadsCartridges && !readback.ChangesItem && !LeavesEmptyWeapon();
  const bool mustWaitToFire = !isReady || (readback.FiresSingleShots && readback.IsAttacking());
  const bool isFired = _shot.SentTick != 0 && (readback.LoadsCartridges || readback.IsAttacking());
  if (isFired || (pressed & kRequests) != 0) _shot = {};
  const bool isShot = (pressed & Buttons::Fire) != 0 && mustWaitToFire && (!isReady || readback.AmmoInClip != 0);
  if (isShot || isForNextWeapon) _shot = {Buttons::Fire};
  Continue(_shot, mustWaitToFire, commands, tick);
}

// Holds the request's button back, or sends it for some ticks.
void WaitingRequests::Continue(Request& request, bool mustWait, UserCommands& commands, uint32_t tick) {
  if (request.Button == 0) return;
  // The character has to see the button go down afterwards, even if the player still holds it.
  if (mustWait) return commands.Buttons.SetPressed(request.Button, false);
  if (request.SentTick == 0) request.SentTick = tick;
  const bool isOver = tick - request.SentTick >= static_cast<uint32_t>(VirtualButton::RepeatCount());
  if (isOver || commands.Buttons.IsPressed(Buttons::Action)) {
    request = {request.ReloadsAfter ? Buttons::Reload : 0};
    return;
  }
  if ((request.Button & kWithIndex) != 0) {
    commands.Buttons.SetPressed(kWithIndex, false);
    commands.ActionIndex = request.ActionIndex;
  }
  commands.Buttons.SetPressed(request.Button, true);
}

}  // namespace battle
