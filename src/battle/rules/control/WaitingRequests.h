#pragma once

#include <cstdint>

#include "battle/rules/control/InputReadback.h"
#include "battle/rules/state/UserCommands.h"

namespace battle {

// Characters can't change their weapon, throw or use a repair kit while they reload, and can't do that or reload during
// and right after a shot, blow or throw: pumping a shotgun takes half a second. While they change their item, they can
// only choose another weapon. While they work on items, they can do none of this; only what is asked for right before
// the end of the work comes afterwards. A player's last request for such an action waits here until it is possible; a
// reload that is asked for after another weapon is for that one, and comes after it. Requests, interactions, fire and
// the wish to sprint also end a reload that loads cartridge after cartridge: the cartridge in hand is the last one. The
// wish to aim waits beside such a request, for a weapon that is ready and feet on the ground, and so does another fire
// mode. With a weapon that fires single shots, a press for the next one waits for the end of the last one, or of such a
// reload. A shot that is asked for while another weapon comes, or has been chosen because this one was empty, is for
// that weapon.
class WaitingRequests {
 public:
  // Changes the command that is made from the player's input. `readback` is that of the tick before. `endsReload`
  // tells that the player wants something else that has to wait for the end of a reload, such as to search a crate.
  void Process(UserCommands& commands, uint32_t tick, const InputReadback& readback, bool endsReload);
  // Whether Buttons::ActionFinished has to be pressed. It goes down anew in every second tick, since the character
  // doesn't notice it between two cartridges.
  bool EndsReload(uint32_t tick) const { return _endsReload && tick % 2 == 0; }
  // The EquipSlotActionIndex of the weapon that the player has chosen and that still has to wait; 0: there is none.
  int32_t AwaitedSlot() const { return _request.Button == Buttons::SelectEquipSlot ? _request.ActionIndex : 0; }

 private:
  // Whether the player has chosen another weapon because the one in hand was empty.
  bool LeavesEmptyWeapon() const { return AwaitedSlot() != 0 && _request.LeavesEmptyWeapon; }

  struct Request {
    uint32_t Button = 0;  // 0: there is none
    int32_t ActionIndex = 0;
    uint32_t AskedTick = 0;     // when the player pressed the button
    uint32_t SentTick = 0;      // the first tick in which the button was sent; 0 while it waits
    bool ReloadsAfter = false;  // for the weapon that comes
    bool LeavesEmptyWeapon = false;
  };
  static void Continue(Request& request, bool mustWait, UserCommands& commands, uint32_t tick);

  uint32_t _held = 0;         // the buttons that the player held at the last call
  bool _keepsWeapon = false;  // the player has taken back the choice of another weapon, and still holds the key
  Request _request;
  Request _aim;
  Request _fireMode;
  Request _shot;
  bool _endsReload = false;
};

}  // namespace battle
