#pragma once

#include <cstdint>

#include "engine/entity/World.h"
#include "engine/replication/PlayerCommands.h"

// Clients play ticks again when they hear from the server. For state of a character that the server doesn't send, they
// keep the value of each tick, and start from it.
namespace battle {

template <class State>
void KeepState(engine::World& world, engine::Entity character, uint32_t tick, const State& state) {
  using Ring = engine::CommandRing<State>;
  if (!world.Has<Ring>(character)) world.Add(character, Ring());
  world.Get<Ring>(character)->Put(tick, state);
}

// Returns the state that was kept last before the tick, or null.
template <class State>
const State* FindStateBefore(const engine::World& world, engine::Entity character, uint32_t tick) {
  const auto* ring = world.Get<engine::CommandRing<State>>(character);
  return ring ? ring->Get(tick - 1) : nullptr;
}

}  // namespace battle
