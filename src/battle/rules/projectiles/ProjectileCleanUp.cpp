/*
 * Keeps the map from ids to bullets in ProjectileSpawnSystem up to date and ends the life of
 * bullets. Registration enters each bullet that has no RecordedTag yet; the clean-up, which runs
 * after it, destroys bullets and takes their entries out again. The map changes at once, while
 * tags and destruction go through command buffers.
 */
#include "battle/rules/projectiles/ProjectileCleanUp.h"

#include <algorithm>

#include "battle/rules/projectiles/ProjectileSpawnSystem.h"
#include "battle/rules/projectiles/ProjectilesSystemConfiguration.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("ProjectileCleanUpSystem");

uint64_t IdOf(const engine::World& world, Entity projectile) {
  return world.Get<ProjectileStaticState>(projectile)->Id.AsValue();
}

}  // namespace

void ProjectileRegistrationSystem::Describe(engine::TypeBuilder<ProjectileRegistrationSystem>& t) {
  t.Base<engine::System>();
}
void ProjectileRegistrationSystem::Place(engine::SystemPlace& p) {
  p.In("ProjectilesSimulationSystemGroup").After("ProjectileProcessSystemGroup").Before("ProjectileCleanUpSystem");
}

void ProjectileRegistrationSystem::OnCreate() {
  _newProjectiles = NewQuery().All<ProjectileStaticState>().None<RecordedTag>();
}

void ProjectileRegistrationSystem::OnUpdate() {
  auto& projectiles = GetWorld().Find<ProjectileSpawnSystem>()->Projectiles();
  Each(_newProjectiles, [&](Entity projectile) {
    Commands().Add(projectile, RecordedTag());
    // Bullets can share an id, so an entry is added beside those already there.
    projectiles.emplace(IdOf(GetWorld(), projectile), projectile);
  });
}

void ProjectileCleanUpSystem::Describe(engine::TypeBuilder<ProjectileCleanUpSystem>& t) {
  t.Base<engine::System>();
}
void ProjectileCleanUpSystem::Place(engine::SystemPlace& p) {
  p.In("ProjectilesSimulationSystemGroup").After("ProjectileProcessSystemGroup").Requires<net::GlobalGameTime>();
}

void ProjectileCleanUpSystem::OnCreate() {
  _unconfirmed = NewQuery().All<ProjectileStaticState, PredictedTag, RecordedTag>().None<SpawnConfirmedTag>();
  _completed = NewQuery().All<ProjectileStaticState, SpawnConfirmedTag, HitConfirmedTag, ProjectileHit>();
}

void ProjectileCleanUpSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime time = world.Single<net::GlobalGameTime>()->Time;
  const bool logs = ProjectilesSystemConfiguration::IsDebugLogEnabled();
  Each(_unconfirmed, [&](Entity projectile) {
    const uint32_t startTick = world.Get<ProjectileStaticState>(projectile)->StartTick;
    // With StartTick 100 the bullet is kept up to interpolation tick 105 and removed at 106,
    // unless its confirmation came before.
    if (startTick + ConfirmationTickTolerance >= time.InterpolationTick) return;
    Remove(projectile);
    // The id can still be read here, because Remove only records the destruction.
    if (logs)
      kLog.Debug("{0} : Remove unconfirmed projectile with id: {1} at {2}", world.Number(), IdOf(world, projectile),
                 time.InterpolationTick);
  });
  Each(_completed, [&](Entity projectile) {
    Remove(projectile);
    if (logs)
      kLog.Debug("{0} : Remove completed projectile with id: {1} at {2} (interpolated {3})", world.Number(),
                 IdOf(world, projectile), time.Tick, time.InterpolationTick);
  });
}

void ProjectileCleanUpSystem::Remove(Entity projectile) {
  Commands().Destroy(projectile);
  auto& projectiles = GetWorld().Find<ProjectileSpawnSystem>()->Projectiles();
  // Only the entry of this very entity may go. Erasing by id would also drop other bullets that
  // share it, and their messages would no longer find them. A bullet without an entry is simply
  // destroyed.
  const auto [first, last] = projectiles.equal_range(IdOf(GetWorld(), projectile));
  const auto own = std::find_if(first, last, [&](const auto& known) { return known.second == projectile; });
  if (own != last) projectiles.erase(own);
}

}  // namespace battle
