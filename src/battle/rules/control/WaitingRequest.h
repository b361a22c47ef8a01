#pragma once

#include <cstdint>

#include "battle/rules/state/UserCommands.h"
#include "battle/rules/state/WeaponState.h"

namespace battle {

// Characters can't change their weapon, throw or use a repair kit during a reload or shot: pumping a shotgun takes half
// a second. A player's last request for such an action waits here until the weapon is idle, and so does a reload that
// is asked for during a shot. Requests, and the wish to sprint, also end a reload that loads cartridge after cartridge:
// the cartridge in hand is the last one.
class WaitingRequest {
 public:
  // Changes the command that is made from the player's input. `weaponAction` is that of the tick before.
  void Process(UserCommands& commands, uint32_t tick, Weapon::Action weaponAction);
  // Whether Buttons::ActionFinished has to be pressed. It goes down anew in every second tick, since the character
  // doesn't notice it between two cartridges.
  bool EndsReload(uint32_t tick) const { return _endsReload && tick % 2 == 0; }

 private:
  void Send(UserCommands& commands, uint32_t tick);

  uint32_t _held = 0;       // the buttons that the player held at the last call
  uint32_t _requested = 0;  // the button that waits
  int32_t _actionIndex = 0;
  bool _endsReload = false;
  uint32_t _sentTick = 0;  // the first tick in which the button was sent; 0 while it waits
};

}  // namespace battle
