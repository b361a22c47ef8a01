/*
 * Looks the singleton up on each call and returns a copy, which doesn't follow later updates of
 * the world's time.
 */
#include "net/time/GameTime.h"

#include "engine/entity/World.h"

namespace net {

GlobalGameTimeProvider::GlobalGameTimeProvider(engine::World& world) : _world(world) {}

GameTime GlobalGameTimeProvider::GetGameTime() const {
  const GlobalGameTime* time = _world.Single<GlobalGameTime>();
  return time ? time->Time : GameTime();
}

}  // namespace net
