/*
 * Cuts the world's time into fixed steps: each true pushes the time of one step, which the next
 * call pops before it decides again.
 */
#include "engine/physics/RateManager.h"

#include "engine/entity/World.h"

namespace engine {

bool FixedRateManager::ShouldUpdate(SystemGroup& group) {
  constexpr double kSlack = 0.001;  // seconds: a step that is almost due runs
  World& world = group.GetWorld();
  if (_left > 0) {
    world.PopTime();
    --_left;
  } else {
    _owed += world.Time().delta;
    _left = static_cast<int>((_owed + kSlack) / _interval);
    _owed -= _left * double{_interval};
  }
  if (_left == 0) return false;
  // With 2 steps left, the first ends one interval before the second.
  world.PushTime({world.Time().elapsed - _owed - (_left - 1) * double{_interval}, _interval});
  return true;
}

}  // namespace engine
