/*
 * Switches the system groups of a set of worlds off while something covers them and on again
 * afterwards, with a delay counted in calls of Update.
 */
#include "app/client/ShelterWorldPause.h"

#include "engine/entity/CommandBuffer.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/World.h"

namespace app {

using engine::Point;

void ShelterWorldPause::Update(bool isCovered) {
  constexpr int kDelay = 3;
  // With kDelay at 3, the first two calls that want a switch return here and the third one
  // switches. A call that wants no switch leaves the count untouched.
  if (isCovered == _isPaused || ++_framesToSwitch < kDelay) return;
  _framesToSwitch = 0;
  _isPaused = isCovered;
  for (const engine::WorldRef& world : _worlds)
    if (world.IsAlive()) SetUpdateEnabled(*world.Get(), !_isPaused);
}

void ShelterWorldPause::SetUpdateEnabled(engine::World& world, bool enabled) {
  world.Initialization().SetEnabled(enabled);
  world.Simulation().SetEnabled(enabled);
  if (world.HasPresentation()) world.Presentation().SetEnabled(enabled);
  if (enabled) return;
  // Plays the commands that the last frame has recorded: the next frame may come much later.
  for (const Point point : {Point::BeginInitialization, Point::EndInitialization, Point::BeginSimulation,
                            Point::EndSimulation, Point::BeginPresentation})
    if (point != Point::BeginPresentation || world.HasPresentation()) world.Commands(point).Play();
}

}  // namespace app
