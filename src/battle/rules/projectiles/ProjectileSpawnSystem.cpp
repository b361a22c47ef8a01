/*
 * Turns each spawn request into a bullet entity, or corrects the bullet that an earlier play of
 * the same tick has made. Spawn rounds the request, derives the id from it and asks FindKnown for
 * a bullet with that id; only if there is none does it record a new entity in the command buffer.
 * FindKnown reads the map of bullets but doesn't add to it, since a new bullet is entered by
 * another system after it exists. On the server, the same buffer also takes the message that tells
 * clients about the bullet.
 */
#include "battle/rules/projectiles/ProjectileSpawnSystem.h"

#include <algorithm>

#include "battle/rules/projectiles/ProjectileMessages.h"
#include "battle/rules/projectiles/ProjectileState.h"
#include "battle/rules/projectiles/ProjectileTrajectory.h"
#include "battle/rules/projectiles/ProjectilesSystemConfiguration.h"
#include "core/values/MathUtils.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/replication/RemoteCall.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

using core::Quantization::Trim;
using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("ProjectileSpawnSystem");

// Rounds the request, so that client and server start from the same values.
void QuantizeRequest(ProjectileSpawnRequest& request) {
  // The same number of steps as in the spawn message, so sending the rounded values changes them
  // no further.
  constexpr float kSteps = 10000;
  request.Position = Trim(request.Position, kSteps);
  // The request's direction may have any length: (0, 0, 2) becomes (0, 0, 1), and Speed alone sets
  // how fast the bullet is. It must not be zero here, which Spawn sees to.
  request.Direction = Trim(engine::Normalize(request.Direction), kSteps);
  request.Speed = Trim(request.Speed, kSteps);
}

}  // namespace

void ProjectileSpawnSystem::Describe(engine::TypeBuilder<ProjectileSpawnSystem>& t) {
  t.Base<engine::System>();
}
void ProjectileSpawnSystem::Place(engine::SystemPlace& p) {
  // The debug line in Spawn reads the GlobalGameTime singleton without a null check.
  p.In("ProjectileProcessSystemGroup").Requires<net::GlobalGameTime>();
}

void ProjectileSpawnSystem::OnCreate() {
  _requests = NewQuery().All<ProjectileSpawnRequest>();
}

void ProjectileSpawnSystem::OnUpdate() {
  engine::World& world = GetWorld();
  // The counts in FindKnown hold for one update. Ids left from the last one would make a replayed
  // shot look like an additional one.
  _requestedIds.clear();
  Each(_requests, [&](Entity entity) {
    // A copy, because the request's component is gone after Destroy.
    const ProjectileSpawnRequest request = *world.Get<ProjectileSpawnRequest>(entity);
    world.Destroy(entity);
    Spawn(request);
  });
}

// Returns the bullet if it exists already: a tick that is played again requests the same bullets, each as often as
// before.
Entity ProjectileSpawnSystem::FindKnown(ProjectileId id) {
  const uint64_t value = id.AsValue();
  // Counted before this request is added, so the first request of an id gets 0, the second 1.
  const auto requested = std::ranges::count(_requestedIds, value);
  _requestedIds.push_back(value);
  // With two known bullets of one id, the first two requests get 0 and 1 and reuse them; a third
  // gets 2 and makes a new bullet.
  if (static_cast<size_t>(requested) >= _projectiles.count(value)) return {};
  // A multimap keeps equal keys in the order of insertion, so the same shot finds the same bullet
  // each time.
  const Entity known = std::next(_projectiles.lower_bound(value), requested)->second;
  if (ProjectilesSystemConfiguration::IsDebugLogEnabled()) {
    kLog.Debug("{0} : Reuse existing projectile: {1}", GetWorld().Number(), value);
    if (GetWorld().Has<ProjectileHit>(known))
      kLog.Debug("{0} : Projectile already hit something. Skip spawn: {1}", GetWorld().Number(), value);
  }
  return known;
}

void ProjectileSpawnSystem::Spawn(ProjectileSpawnRequest request) {
  engine::World& world = GetWorld();
  // Has to come before the rounding, which normalizes the direction.
  if (request.Direction == engine::Vec3()) {
    request.Direction = engine::Vec3::Forward();
    kLog.Warn("Zero direction for projectile spawned by {0} at position {1}", request.OwnerId, request.Position);
  }
  // Done before the search for a known bullet, so that a reused bullet gets rounded values too.
  QuantizeRequest(request);

  // Built from the request alone, not from a counter, so a replayed tick arrives at the same id.
  const ProjectileId id(request.DataId, request.RequestIndex, request.OwnerId, request.Tick);
  if (const Entity known = FindKnown(id)) {
    // On fast screens, a tick is played in several frames, and the player may turn between them. The server knows only
    // the last direction: without it, the client would report hits that the server doesn't believe.
    auto& state = *world.Get<ProjectileStaticState>(known);
    // Written straight to the component, so it counts at once. The bullet keeps its flight
    // progress, tags and any hit.
    state.StartPoint = request.Position;
    state.Velocity = request.Direction * request.Speed;
    return;
  }

  const bool logs = ProjectilesSystemConfiguration::IsDebugLogEnabled();
  const bool isAuthoritative = world.IsServer();
  // Played back at the end of ProjectileProcessSystemGroup: until then the new entity can only be
  // used with this buffer.
  engine::CommandBuffer& commands = Commands();
  const Entity projectile = commands.Create();
  commands.Add(projectile, ProjectileStaticState{.Id = id,
                                                 .Owner = request.Owner,
                                                 .OwnerId = request.OwnerId,
                                                 .SpawnerId = request.SpawnerId,
                                                 .Velocity = request.Direction * request.Speed,
                                                 .StartPoint = request.Position,
                                                 .Zeroing = request.Zeroing,
                                                 .TrailStartDistance = request.TrailStartDistance,
                                                 .TrailZeroingClipping = request.TrailZeroingClipping,
                                                 .MaterialPiercingPower = request.MaterialPiercingPower,
                                                 .StartTick = request.Tick,
                                                 .RandomSeed = request.RandomSeed,
                                                 .CartridgeTemplateId = request.CartridgeTemplateId,
                                                 .CartridgeType = request.CartridgeType,
                                                 .DamageData = request.DamageData,
                                                 .DamageEffectData = request.DamageEffectData,
                                                 .CollidesWith = request.CollidesWith});
  // The flight counts from the tick of the shot, even if the request is handled in a later one.
  commands.Add(projectile, ProjectileState{.LastSimulatedTick = request.Tick});
  commands.Add(projectile, ProjectileGravity{request.Gravity});
  commands.Add(projectile, engine::Position{request.Position});
  commands.Add(projectile, engine::Rotation{ProjectilesSystem::Utils::RotationAlong(request.Direction)});
  // A bullet gets exactly one of these two tags. Everything on the server is predicted; on a
  // client, the request decides.
  if (isAuthoritative || request.Predicted)
    commands.Add(projectile, PredictedTag());
  else
    commands.Add(projectile, InterpolatedTag());
  // Only a client's own predicted bullet starts without this tag, as the server may not know of it
  // yet.
  if (isAuthoritative || !request.Predicted) commands.Add(projectile, SpawnConfirmedTag());
  if (isAuthoritative) {
    // Carries what is needed for the flight and the trail; damage data and the random seed stay
    // out.
    const ProjectileSpawnMessage message{.Id = id,
                                         .Position = request.Position,
                                         .Direction = request.Direction,
                                         .Speed = request.Speed,
                                         .Gravity = request.Gravity,
                                         .Zeroing = request.Zeroing,
                                         .TrailStartDistance = request.TrailStartDistance,
                                         .TrailZeroingClipping = request.TrailZeroingClipping};
    // Sent once per bullet, because a reused one has returned above.
    engine::Call(commands, message, engine::ToAll());
  }
  if (logs)
    kLog.Debug("{0} : Spawn projectile id {1} at tick {2} requested at tick: {3} pos: {4} auth: {5}", world.Number(),
               id.AsValue(), world.Single<net::GlobalGameTime>()->Time.Tick, request.Tick, request.Position,
               isAuthoritative);
}

}  // namespace battle
