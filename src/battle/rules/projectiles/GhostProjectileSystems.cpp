/*
 * Carries a thrown projectile from its spawn to its removal. The registry lets each id spawn once,
 * and on clients the server's copy is matched with the throw that the client has already made. In
 * each predicted tick the projectile flies on, until a touch or the edge of the world ends the
 * flight with a ProjectileHit. On servers that hit or a timer then triggers the effect, and once
 * the effect is processed the entity is destroyed after a few ticks. Its cleanup component
 * outlives it, and tells the registry to drop the id.
 */
#include "battle/rules/projectiles/GhostProjectileSystems.h"

#include <algorithm>

#include "battle/rules/projectiles/ProjectileState.h"
#include "battle/rules/projectiles/ProjectileTrajectory.h"
#include "battle/rules/projectiles/ProjectilesResources.h"
#include "battle/rules/projectiles/ProjectilesSystemConfiguration.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "core/values/MathUtils.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/Net.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/replication/Replicas.h"
#include "engine/replication/Ticks.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/SystemGroups.h"

namespace battle {

using core::Quantization::Trim;
using engine::Entity;
using engine::Vec3;

namespace {

const engine::Logger kRegistryLog = engine::Logger::Get("GhostProjectileRegistrySystem");
const engine::Logger kVisualLog = engine::Logger::Get("GhostProjectileVisualSystem");
const engine::Logger kFlightLog = engine::Logger::Get("GhostProjectileUpdateSystem");

// Positions and velocities are trimmed to 1/10000, so that client and server go on from equal
// numbers.
constexpr float kSteps = 10000;
constexpr uint32_t kTicksBeforeRemoval = 5;
constexpr uint32_t kMatchingTicks = 5;  // that a throw may differ in time between client and server

// Stays when the projectile is destroyed, to remove its id from the registry.
struct SystemState {
  static constexpr bool kIsCleanup = true;
  ProjectileId Id;
};
struct HandledTag {};

// Whether a projectile that touches something should rest there. With a velocity of (0.03, -1, 0)
// it does; with (0.03, 0.5, 0) it still rises, and with (0.03, -4, 0) it falls fast enough to
// bounce. The velocity must be the one before the bounce, which points down on a floor.
bool IsSlow(Vec3 velocity) {
  constexpr float kMinGroundVelocity = 0.05f;
  constexpr float kGravityCheckThreshold = 3;
  return velocity.y <= 0 && velocity.y > -kGravityCheckThreshold &&
         engine::Length(engine::Vec2{velocity.x, velocity.z}) < kMinGroundVelocity;
}

}  // namespace

// --- Registry and visuals

void GhostProjectileRegistrySystem::Describe(engine::TypeBuilder<GhostProjectileRegistrySystem>& t) {
  t.Base<engine::System>();
}
void GhostProjectileRegistrySystem::Place(engine::SystemPlace& p) {
  p.In("ProjectilesSimulationSystemGroup").Before("ProjectileProcessSystemGroup");
}

void GhostProjectileRegistrySystem::OnCreate() {
  // Matches only what is left of destroyed projectiles: the cleanup component without the
  // projectile.
  _ended = NewQuery().All<SystemState>().None<GhostProjectile>();
  _projectiles.reserve(1024);
}

// The template is checked first, so that a failed call doesn't use up the id. The id enters the
// set at once, while the entity is made through the command buffer, so a second call with the same
// id gets null even before the buffer is played back.
Entity GhostProjectileRegistrySystem::SpawnProjectileWithId(ProjectileId id, engine::CommandBuffer& commands) {
  const auto* source = GetWorld().Single<GhostProjectileTemplate>();
  if (!source || !_projectiles.insert(id.AsValue()).second) return {};
  const Entity projectile = GetWorld().Net().GetReplicas().InstantiatePredicted(commands, source->Value);
  commands.Add(projectile, SystemState{id});
  kRegistryLog.Info("[GhostProjectileRegistrySystem] {0}: Register projectile with id: {1}", GetWorld().Number(),
                    id.AsValue());
  return projectile;
}

void GhostProjectileRegistrySystem::OnUpdate() {
  Each(_ended, [&](Entity entity) {
    const uint64_t id = GetWorld().Get<SystemState>(entity)->Id.AsValue();
    if (_projectiles.erase(id) == 0)
      kRegistryLog.Error("[GhostProjectileRegistrySystem] {0}: Can't find projectile with id: {1}", GetWorld().Number(),
                         id);
    // Takes the entity out of the query, so that its id isn't erased twice.
    Commands().Remove<SystemState>(entity);
    if (ProjectilesSystemConfiguration::IsDebugLogEnabled())
      kRegistryLog.Info("[GhostProjectileRegistrySystem] {0}: Remove projectile with id: {1}", GetWorld().Number(), id);
  });
}

void GhostProjectileClassificationSystem::Describe(engine::TypeBuilder<GhostProjectileClassificationSystem>& t) {
  t.Base<engine::System>();
}
void GhostProjectileClassificationSystem::Place(engine::SystemPlace& p) {
  p.In("ClassificationGroup").On(engine::WorldKind::Client, engine::WorldKind::ThinClient);
}

// Ids aren't sent, so a throw is recognized by its type and its tick. An arrival of tick 100
// matches an own spawn that is newer than tick 95 but not newer than 105; the first one in the
// list wins. Arrivals that aren't predicted belong to others and are left alone.
void GhostProjectileClassificationSystem::OnUpdate() {
  engine::Replicas& replicas = GetWorld().Net().GetReplicas();
  std::vector<engine::OwnSpawn>& spawns = replicas.OwnSpawns();
  for (engine::NewReplica& arrival : replicas.Arrivals()) {
    const auto match = std::ranges::find_if(spawns, [&](const engine::OwnSpawn& spawn) {
      return spawn.type == arrival.type && engine::IsNewer(spawn.spawnTick, arrival.spawnTick - kMatchingTicks) &&
             !engine::IsNewer(spawn.spawnTick, arrival.spawnTick + kMatchingTicks);
    });
    if (!arrival.predicted || match == spawns.end()) continue;
    arrival.takeOver = match->entity;
    *match = spawns.back();
    // The last spawn has taken the place of the matched one, so the list just gets shorter, and no
    // later arrival can claim the same entity.
    spawns.pop_back();
  }
}

void GhostProjectileVisualSystem::Describe(engine::TypeBuilder<GhostProjectileVisualSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void GhostProjectileVisualSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").NeedsServices();
}

void GhostProjectileVisualSystem::InjectFrom(engine::Scope& scope) {
  _resources = scope.TryGet<ProjectilesResources>();
  // OnUpdate uses the resources without a check, so it must not run without them.
  if (!_resources) SetEnabled(false);  // this world has no visuals for projectiles
}

void GhostProjectileVisualSystem::OnCreate() {
  _newProjectiles = NewQuery().All<GhostProjectile>().None<HandledTag>();
}

void GhostProjectileVisualSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_newProjectiles, [&](Entity projectile) {
    // Tagged before the lookup, so that a projectile with unknown data is reported once and not in
    // every frame.
    world.Add(projectile, HandledTag());
    const int32_t dataId = world.Get<GhostProjectile>(projectile)->DataId;
    const ProjectileData* data = _resources->ProjectilesRepository().TryGetData(dataId);
    if (!data) return kVisualLog.Error("Can't find {Id} projectile data", dataId);
    // An empty name isn't an error: such a projectile just gets no companion.
    if (!data->VisualName.empty())
      world.Add(projectile,
                HybridCompanionAssetTemplate{TransformationCopyType::EntityToSceneObject, data->VisualName});
  });
}

// --- Flight

void GhostProjectileProcessSystemGroup::Describe(engine::TypeBuilder<GhostProjectileProcessSystemGroup>& t) {
  t.Base<engine::SystemGroup>().Mark(net::kDisableInShelter);
}
void GhostProjectileProcessSystemGroup::Place(engine::SystemPlace& p) {
  p.In("PredictionSystemGroup");
}

void GhostProjectileUpdateSystem::Describe(engine::TypeBuilder<GhostProjectileUpdateSystem>& t) {
  t.Base<engine::System>();
}
void GhostProjectileUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("GhostProjectileProcessSystemGroup").Requires<net::GlobalGameTime>();
}

void GhostProjectileUpdateSystem::OnCreate() {
  // GhostBouncingProjectile is left out because it is optional: without it, the first touch ends
  // the flight. ProjectileHit marks a flight that has ended.
  _projectiles = NewQuery()
                     .All<GhostProjectile, GhostProjectileState, GhostProjectileVelocity, GhostProjectileEffectState,
                          ProjectileGravity, engine::Position>()
                     .None<ProjectileHit>();
}

void GhostProjectileUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  // Without the collision history there is nothing to test the path against, so the projectiles
  // wait.
  if (_projectiles.IsEmpty() || !world.Physics().History().IsReady()) return;
  const net::GameTime time = world.Single<net::GlobalGameTime>()->Time;
  _worldBounds = ProjectilesSystem::Utils::WorldBounds(world.Physics().Collisions());
  Each(_projectiles, [&](Entity projectile) {
    // Projectiles that have stopped or gone off stay where they are. So do copies without an id,
    // since the id doesn't come from the server.
    if (world.Net().ShouldPredict(projectile, time.Tick) && !world.Get<GhostProjectileState>(projectile)->Stopped &&
        !world.Get<GhostProjectileEffectState>(projectile)->Triggered &&
        world.Get<GhostProjectile>(projectile)->Id.AsValue() != 0)
      Fly(projectile, time);
  });
}

// Flies one tick in steps of at most 0.1 s, and tests the straight line between the ends of each
// step. A tick of 0.25 s takes steps of 0.1, 0.1 and 0.05 s. After a bounce the rest of that step
// isn't flown; the next step starts from the point of the touch.
void GhostProjectileUpdateSystem::Fly(Entity projectile, const net::GameTime& time) {
  constexpr float kTrajectorySampleStep = 0.1f;
  constexpr float kMoveOutCollisionFactor = 0.001f;
  constexpr float kMinVelocityDecreaseFactor = 0.01f;
  engine::World& world = GetWorld();
  const GhostProjectile& data = *world.Get<GhostProjectile>(projectile);
  const uint64_t id = data.Id.AsValue();
  const Vec3 gravity{0, world.Get<ProjectileGravity>(projectile)->Value, 0};
  Vec3& position = world.Get<engine::Position>(projectile)->value;
  Vec3& velocity = world.Get<GhostProjectileVelocity>(projectile)->Value;
  auto* bouncing = world.Get<GhostBouncingProjectile>(projectile);
  const auto* delay = world.Get<engine::CommandDelay>(data.Owner);
  // Tests against the colliders as the thrower saw them, which is the given number of ticks ago.
  // An owner without a delay gets the current tick.
  const engine::CollisionWorld& collisions = world.Physics().History().At(time.Tick, delay ? delay->ticks : 0);
  const bool logs = ProjectilesSystemConfiguration::IsDebugLogEnabled();

  for (float remaining = time.TickDuration; remaining > 0;) {
    const float seconds = std::min(remaining, kTrajectorySampleStep);
    remaining -= seconds;
    const Vec3 from = position;
    // Uses the velocity at the start of the step, so it must come before the velocity changes.
    // Going up at 10 with a gravity of 9.81, a step of 0.1 s rises 1 - 0.04905 = 0.95095, and
    // leaves a velocity of 9.019, before trimming.
    position = Trim(position + velocity * seconds - gravity * (0.5f * seconds * seconds), kSteps);
    velocity = Trim(velocity - gravity * seconds, kSteps);
    HitColliderQuery::HitResult hit;
    if (!HitColliderQuery::Query(world, collisions, data.Owner, from, position, {.collidesWith = data.CollidesWith},
                                 hit)) {
      // Outside the bounds the flight ends with a hit that has no normal or material set. It still
      // sets off projectiles that trigger on a hit.
      if (_worldBounds.Contains(position)) continue;
      if (logs) kFlightLog.Info("{0} : Ghost Projectile {1} goes outside world. {2}", world.Number(), id, time.Tick);
      return Stop(projectile, {.Position = position, .Tick = time.Tick});
    }

    // The collider that was hit decides the material, or the entity itself when the hit names no
    // collider; -1 means that no material is known.
    const auto* surface = world.Get<SurfaceMaterial>(hit.HitColliderEntity ? hit.HitColliderEntity : hit.Entity);
    const int32_t material = surface ? surface->Type : -1;
    if (bouncing) ++bouncing->Count;
    // The touch is already counted here, so a limit of 3 gives two bounces and a stop at the third
    // touch. Limits of 0 and 1 both stop at the first.
    if (!bouncing || bouncing->Count >= bouncing->MaxCount() || IsSlow(velocity)) {
      position = Trim(hit.Position, kSteps);
      if (logs)
        kFlightLog.Info("{0} : Ghost Stopped: id: {1} tick: {2} : position {3} velocity {4}", world.Number(), id,
                        time.Tick, position, velocity);
      return Stop(projectile,
                  {.Position = position, .Normal = hit.SurfaceNormal, .Material = material, .Tick = time.Tick});
    }
    // Mirrors the velocity at the surface, then slows it. On a floor with the normal (0, 1, 0), a
    // velocity of (4, -6, 0) becomes (4, 6, 0), and (2, 3, 0) with a factor of 0.5. The lower
    // limit of the factor keeps the velocity from becoming zero, which would leave the next line
    // no direction to normalize.
    velocity = (velocity - hit.SurfaceNormal * (2 * engine::Dot(velocity, hit.SurfaceNormal))) *
               std::max(bouncing->VelocityDecreaseFactor, kMinVelocityDecreaseFactor);
    // A little way off the surface, so that the next step doesn't start on it and touch it again.
    position = hit.Position + engine::Normalize(velocity) * kMoveOutCollisionFactor;
    *world.Get<ProjectileCollisionInfo>(projectile) = {hit.Position, hit.SurfaceNormal, material, time.Tick};
    if (logs)
      kFlightLog.Info("{0} : Ghost Hit something: id: {1} tick: {2} : position {3} velocity: {4} bounce {5}",
                      world.Number(), id, time.Tick, position, velocity, bouncing->Count);
  }
}

// The flag works at once and keeps the projectile from flying on until the command buffer adds the
// hit, which then takes it out of the query.
void GhostProjectileUpdateSystem::Stop(Entity projectile, const ProjectileHit& hit) {
  GetWorld().Get<GhostProjectileState>(projectile)->Stopped = true;
  Commands().Add(projectile, hit);
}

// --- Effects and removal

void GhostProjectileEffectTriggerSystem::Describe(engine::TypeBuilder<GhostProjectileEffectTriggerSystem>& t) {
  t.Base<engine::System>();
}
void GhostProjectileEffectTriggerSystem::Place(engine::SystemPlace& p) {
  p.In("GhostProjectileProcessSystemGroup").After("GhostProjectileUpdateSystem");
  // Clients don't decide this themselves: they receive Triggered and its tick from the server.
  p.On(engine::WorldKind::Server).Requires<net::GlobalGameTime>();
}

void GhostProjectileEffectTriggerSystem::OnCreate() {
  _projectiles = NewQuery().All<GhostProjectile, GhostProjectileEffectState>();
}

void GhostProjectileEffectTriggerSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  Each(_projectiles, [&](Entity projectile) {
    GhostProjectileEffectState& effect = *world.Get<GhostProjectileEffectState>(projectile);
    // The first trigger counts. Its tick must not change, since the removal is timed from it.
    if (effect.Triggered) return;
    if (effect.TriggerOn == items::ProjectileTriggerCondition::Hit) {
      effect.Triggered = world.Has<ProjectileHit>(projectile);
    } else if (const auto* timer = world.Get<ProjectileTimer>(projectile)) {
      // The timer runs from the throw, whether or not the projectile still flies: thrown in tick
      // 200 with a duration of 90, it goes off in tick 290. Unsigned subtraction keeps this right
      // when the tick counter wraps between the two. A projectile that waits for a timer but has
      // none isn't triggered here.
      effect.Triggered = tick - world.Get<GhostProjectile>(projectile)->SpawnTick >= timer->DurationInTicks;
    }
    if (effect.Triggered) effect.TriggeredTick = tick;
  });
}

void GhostProjectileCleanUpSystem::Describe(engine::TypeBuilder<GhostProjectileCleanUpSystem>& t) {
  t.Base<engine::System>();
}
void GhostProjectileCleanUpSystem::Place(engine::SystemPlace& p) {
  p.In("ProjectileProcessSystemGroup").After("ProjectileApplyEffectSystemGroup");
  p.On(engine::WorldKind::Server).Requires<net::GlobalGameTime>();
}

void GhostProjectileCleanUpSystem::OnCreate() {
  // The tag is required so that no projectile is removed before its effect was applied, however
  // long that takes.
  _projectiles = NewQuery().All<GhostProjectile, GhostProjectileEffectState, EffectProcessedTag>();
}

void GhostProjectileCleanUpSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  Each(_projectiles, [&](Entity projectile) {
    // An effect triggered in tick 100 keeps its projectile until tick 105, which leaves time for
    // the trigger to reach the clients.
    if (tick >= world.Get<GhostProjectileEffectState>(projectile)->TriggeredTick + kTicksBeforeRemoval)
      Commands().Destroy(projectile);
  });
}

}  // namespace battle
