/*
 * Each update writes one made-up command for the current tick into the ring on the first
 * connection found. A connection without a State first gets the ring, a command target and a State
 * with random timers. The State then carries timers and yaw from command to command, so the
 * pattern depends on the number of updates.
 */
#include "battle/rules/control/ThinClientFakeInputSystem.h"

#include <cmath>

#include "core/random/RandomUtils.h"
#include "engine/entity/World.h"
#include "engine/replication/Connection.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

namespace {

constexpr int32_t kJumpPeriod = 300, kMaxJumpStart = 100;
constexpr int32_t kShotPeriod = 600, kMaxShotStart = 300;
constexpr int32_t kMoveDuration = 180;

// Counts one command. After a hit the timer restarts at a random value, which varies the gap: a
// jump timer that restarts at 40 is due again 260 commands later.
bool IsDue(int32_t& timer, int32_t period, int32_t maxStart) {
  if (++timer % period != 0) return false;
  timer = core::RandomUtils::Next(maxStart);
  return true;
}

UserCommands NextCommands(ThinClientFakeInputSystem::State& state) {
  UserCommands commands;
  commands.Buttons.SetPressed(Buttons::Jump, IsDue(state.JumpTimer, kJumpPeriod, kMaxJumpStart));
  commands.Buttons.SetPressed(Buttons::Fire, IsDue(state.ShotTimer, kShotPeriod, kMaxShotStart));
  // Walking and standing alternate after about 180 commands each. The yaw turns only when walking
  // starts again, so the character goes out, stops, and comes back with the same forward velocity.
  if (++state.MoveTimer > kMoveDuration) {
    state.MoveTimer = 0;
    state.MoveForward = !state.MoveForward;
    if (state.MoveForward) state.LookYaw = std::fmod(state.LookYaw + 180, 360.0f);
  }
  commands.LookYaw = state.LookYaw;
  if (state.MoveForward) commands.Velocity = {0, 0, 1};
  return commands;
}

}  // namespace

void ThinClientFakeInputSystem::Describe(engine::TypeBuilder<ThinClientFakeInputSystem>& t) {
  t.Base<engine::System>();
}
void ThinClientFakeInputSystem::Place(engine::SystemPlace& p) {
  p.In("InputSystemGroup").On(engine::WorldKind::ThinClient).Requires<net::GlobalGameTime, net::LocalPlayerId>();
}

void ThinClientFakeInputSystem::OnCreate() {
  _connections = NewQuery().All<engine::NetworkId>();
}

void ThinClientFakeInputSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const Entity connection = _connections.First();
  if (!connection) return;
  if (!world.Has<State>(connection)) {
    const int32_t jumpTimer = core::RandomUtils::Next(kMaxJumpStart);
    const int32_t shotTimer = core::RandomUtils::Next(kMaxShotStart);
    world.Add(connection, engine::CommandRing<UserCommands>());
    // The connection is its own command target, because the ring lies on it.
    world.Add(connection, engine::CommandTarget{connection});
    world.Add(connection, State{.ShotTimer = shotTimer, .JumpTimer = jumpTimer});
  }
  world.Get<engine::CommandRing<UserCommands>>(connection)
      ->Put(world.Single<net::GlobalGameTime>()->Time.Tick, NextCommands(*world.Get<State>(connection)));
}

}  // namespace battle
