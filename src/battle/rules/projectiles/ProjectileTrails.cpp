/*
 * Shows trails that follow bullets. The spawn system makes a separate trail entity, linked to a
 * scene object from the pool, once a bullet has flown far enough; the update system then moves it
 * along with the bullet. Being an entity of its own, the trail can outlive its bullet.
 * FinishedTick connects the last two steps: 0 means the trail still follows, anything else stops
 * it and lets the clean-up system remove it.
 */
#include "battle/rules/projectiles/ProjectileTrails.h"

#include "battle/rules/projectiles/ProjectileState.h"
#include "battle/rules/projectiles/ProjectilesResources.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;
using engine::Vec3;

namespace {

// Set by RegisterConfigVars, which must run before the clean-up system is created, as OnCreate
// uses it unchecked.
core::ConfigVar* _maxTickDelayBeforeDestroy;

// Put on a bullet when its trail is spawned. The query leaves out tagged bullets, so none gets a
// second trail.
struct ProjectileTrailSpawnedTag {};

}  // namespace

// --- Spawning

void ProjectileTrailSpawnSystem::Describe(engine::TypeBuilder<ProjectileTrailSpawnSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ProjectileTrailSpawnSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").Before("ProjectileTrailCleanUpSystem").NeedsServices();
}

void ProjectileTrailSpawnSystem::InjectFrom(engine::Scope& scope) {
  _resources = scope.TryGet<ProjectilesResources>();
  _objectsPool = scope.TryGet<ObjectsPool>();
  if (!_resources || !_objectsPool) return SetEnabled(false);  // this client shows no trails
  // Rows without a trail effect are skipped.
  for (const auto& row : _resources->ProjectilesRepository().GetAllData())
    if (const auto* trail = _resources->GetTrailFx(row->Id)) _objectsPool->Prepare(*trail);
}

void ProjectileTrailSpawnSystem::OnCreate() {
  _projectiles =
      NewQuery().All<ProjectileStaticState, engine::Position, engine::Rotation>().None<ProjectileTrailSpawnedTag>();
}

void ProjectileTrailSpawnSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_projectiles, [&](Entity projectile) {
    const ProjectileStaticState& data = *world.Get<ProjectileStaticState>(projectile);
    const Vec3 position = world.Get<engine::Position>(projectile)->value;
    // Too early: the bullet stays untagged and is looked at again in the next update. With a start
    // distance of 2, a bullet at 1.5 waits.
    if (engine::Distance(data.StartPoint, position) < data.TrailStartDistance) return;
    const engine::SceneObject* trail = _resources->GetTrailFx(data.Id.DataId);
    if (!trail) return;
    world.Add(projectile, ProjectileTrailSpawnedTag());
    const Vec3 direction = engine::Normalize(data.Velocity);
    // Bullets move in jumps, so this one may be well past the start distance. With a distance of 2
    // and a bullet at 9, the object is placed at 2, while the entity below starts at 9.
    engine::SceneObject* object = _objectsPool->Spawn(*trail, {data.StartPoint + direction * data.TrailStartDistance,
                                                               world.Get<engine::Rotation>(projectile)->value});
    // The bullet is tagged already, so it flies on without a trail.
    if (!object) return;
    world.Create(ProjectileTrail{.Owner = projectile,
                                 .StartPoint = data.StartPoint,
                                 .Direction = direction,
                                 .ZeroingDistance = data.Zeroing,
                                 .ZeroingClipping = data.TrailZeroingClipping},
                 engine::Position{position}, *world.Get<engine::Rotation>(projectile), engine::WorldMatrix(),
                 HybridCompanionLink(*object), HybridCopyTransformToSceneObject());
  });
}

// --- Flight

void ProjectileTrailUpdateSystem::Describe(engine::TypeBuilder<ProjectileTrailUpdateSystem>& t) {
  t.Base<engine::System>();
}
void ProjectileTrailUpdateSystem::Place(engine::SystemPlace& p) {
  // After the simulation, so the trail gets the bullet's position of this tick.
  p.In("AfterPredictionSystemGroup").After("ProjectilesSimulationSystemGroup").On(engine::WorldKind::Client);
  p.Requires<net::GlobalGameTime>();
}

void ProjectileTrailUpdateSystem::OnCreate() {
  _trails = NewQuery().All<ProjectileTrail>();
}

void ProjectileTrailUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  Each(_trails, [&](Entity entity) {
    ProjectileTrail& trail = *world.Get<ProjectileTrail>(entity);
    // A finished trail stays where it ended until it is removed.
    if (trail.FinishedTick != 0) return;
    const auto* projectile = world.Get<engine::Position>(trail.Owner);
    if (!projectile) {
      trail.FinishedTick = tick;  // the projectile was removed: the server never confirmed it
      return;
    }
    Vec3 position = projectile->value;
    if (trail.ZeroingClipping) {
      float distance = engine::Distance(trail.StartPoint, position);
      // With a zeroing distance of 100, a bullet at 130 ends its trail at 100, in this tick. At 60
      // the trail goes on.
      if (distance > trail.ZeroingDistance) {
        trail.FinishedTick = tick;
        distance = trail.ZeroingDistance;
      }
      // Clipped trails run along the straight line of the shot, even where gravity has pulled the
      // bullet off it.
      position = trail.StartPoint + trail.Direction * distance;
    }
    world.Get<engine::Position>(entity)->value = position;
    // A collision tick of 0 means no collision yet and leaves the trail unfinished.
    if (const auto* collision = world.Get<ProjectileCollisionInfo>(trail.Owner)) trail.FinishedTick = collision->Tick;
  });
}

// --- Removal

void ProjectileTrailCleanUpSystem::Describe(engine::TypeBuilder<ProjectileTrailCleanUpSystem>& t) {
  t.Base<engine::System>();
}
void ProjectileTrailCleanUpSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").Requires<net::GlobalGameTime>();
}
void ProjectileTrailCleanUpSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_maxTickDelayBeforeDestroy, {"projectile.max_tick_delay_before_destroy", "5",
                                                      "Trail life time after projectile collide in ticks"});
}

void ProjectileTrailCleanUpSystem::OnCreate() {
  _trails = NewQuery().All<ProjectileTrail>();
  // Read once, so a later change of the variable doesn't affect this system.
  _maxTickDelay = static_cast<uint32_t>(_maxTickDelayBeforeDestroy->IntValue());
}

void ProjectileTrailCleanUpSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.InterpolationTick;
  Each(_trails, [&](Entity entity) {
    // With a delay of 5, a trail finished at tick 100 is kept through 105 and removed at 106. If
    // the interpolation tick is still 98, the unsigned difference is 4294967294, far above the
    // delay.
    const uint32_t finished = world.Get<ProjectileTrail>(entity)->FinishedTick;
    // A trail that ended ahead of the interpolation tick goes at once: the difference wraps around.
    if (finished == 0 || tick - finished <= _maxTickDelay) return;
    // The scene object is found through the entity, so it has to go first.
    if (engine::SceneObject* object = FindCompanion(world, entity)) ObjectsPool::DestroyObject(*object);
    world.Destroy(entity);
  });
}

}  // namespace battle
