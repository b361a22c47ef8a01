/*
 * Draws the paths of bullets by calculating them anew from their start values, not by recording
 * positions. Each update copies the data of the living bullets into a map by id and then draws the
 * whole map, since a line lasts for one frame only. Entries stay when their bullet is gone, which
 * keeps its path visible.
 */
#include "battle/rules/projectiles/ProjectileDebugDrawSystem.h"

#include "battle/rules/projectiles/ProjectileState.h"
#include "battle/rules/projectiles/ProjectileSystemGroups.h"
#include "battle/rules/projectiles/ProjectileTrajectory.h"
#include "battle/rules/projectiles/ProjectilesSystemConfiguration.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/World.h"
#include "engine/process/FrameClock.h"
#include "engine/render/DebugLine.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

// Shared by all worlds and null until RegisterConfigVars has run, which therefore has to come
// before AddIfEnabled.
static core::ConfigVar* _debugDrawEnabled;

void ProjectileDebugDrawSystem::Describe(engine::TypeBuilder<ProjectileDebugDrawSystem>& t) {
  t.Base<engine::System>();
}
void ProjectileDebugDrawSystem::Place(engine::SystemPlace& p) {
  p.In("ProjectilesSimulationSystemGroup").ByHand().Requires<net::GlobalGameTime>();
}
void ProjectileDebugDrawSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_debugDrawEnabled, {"projectile.debug_draw_enable", "false",
                                             "Enable projectile trajectory debug draw in editor"});
}

// The variable is read only in this call; changing it later neither adds nor removes the system.
void ProjectileDebugDrawSystem::AddIfEnabled(engine::World& world) {
  if (_debugDrawEnabled->BoolValue())
    world.GetOrCreate<ProjectilesSimulationSystemGroup>().Append(world.GetOrCreate<ProjectileDebugDrawSystem>());
}

void ProjectileDebugDrawSystem::OnCreate() {
  _projectiles = NewQuery().All<ProjectileStaticState, ProjectileState, ProjectileGravity>();
}

void ProjectileDebugDrawSystem::OnUpdate() {
  const engine::World& world = GetWorld();
  Each(_projectiles, [&](engine::Entity projectile) {
    const auto& data = *world.Get<ProjectileStaticState>(projectile);
    // Bullets that share an id also share an entry, and the one visited last is drawn.
    _states[data.Id.AsValue()] = {.Start = data.StartPoint,
                                  .Velocity = data.Velocity,
                                  .Gravity = world.Get<ProjectileGravity>(projectile)->Value,
                                  .Zeroing = data.Zeroing,
                                  .StartTick = data.StartTick,
                                  .Tick = world.Get<ProjectileState>(projectile)->LastSimulatedTick};
  });
  const net::GameTime& time = GetWorld().Single<net::GlobalGameTime>()->Time;
  // A bullet has already flown for one TickDuration at its start tick: started at 100 and
  // simulated up to 103, it is drawn for TickDuration plus three intervals. Entries not yet
  // simulated up to their start are skipped, as the unsigned difference would wrap to a huge time.
  for (const auto& [id, state] : _states)
    if (state.Tick >= state.StartTick)
      Draw(state, time.TickDuration + time.TickInterval * static_cast<float>(state.Tick - state.StartTick));
}

void ProjectileDebugDrawSystem::Draw(const State& state, float seconds) const {
  const engine::Color color = GetWorld().IsClient() ? engine::Color{0, 0, 1, 1} : engine::Color{0, 1, 0, 1};
  const float lasts = engine::FrameClock::Get().Delta();
  const float step = ProjectilesSystemConfiguration::SampleStepTime();
  engine::Vec3 from = state.Start;
  float at = 0;
  // The step must be above zero or the loop won't end. The last sample may pass the end: 0.25
  // seconds in steps of 0.1 are drawn up to 0.3.
  while (at < seconds) {
    at += step;
    const engine::Vec3 to = ProjectilesSystem::Utils::CalculateBallisticTrajectoryAtZeroing(
        state.Start, state.Velocity, state.Gravity, state.Zeroing, at);
    engine::DrawDebugLine(from, to, color, lasts);
    from = to;
  }
  // Uses the time the curve ended at, so both lines cover the same flight and their gap shows the
  // drop.
  engine::DrawDebugLine(state.Start, state.Start + state.Velocity * at, {1, 0, 0, 1}, lasts);
}

}  // namespace battle
