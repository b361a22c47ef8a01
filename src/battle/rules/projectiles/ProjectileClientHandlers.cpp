/*
 * Applies the server's spawn and hit messages to the bullets of this client. A message is an
 * entity that stays in the world, and is looked at again in each update, until its tick is reached
 * and it is handled or given up. Spawn messages confirm an own bullet or request one for another
 * player; hit messages then mark the bullet's end. Both find bullets through the map in
 * ProjectileSpawnSystem and mark them with tags. Spawns are handled before hits, because the hit
 * of an own bullet needs the spawn confirmed.
 */
#include "battle/rules/projectiles/ProjectileClientHandlers.h"

#include <algorithm>

#include "battle/rules/projectiles/ProjectileMessages.h"
#include "battle/rules/projectiles/ProjectileSpawnSystem.h"
#include "battle/rules/projectiles/ProjectileState.h"
#include "battle/rules/projectiles/ProjectilesSystemConfiguration.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/physics/CollisionFilter.h"
#include "engine/replication/RemoteCall.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kSpawnLog = engine::Logger::Get("ProjectileSpawnMessageClientHandler");
const engine::Logger kHitLog = engine::Logger::Get("ProjectileHitMessageClientHandler");

constexpr float kPositionDeviation = 0.05f;  // metres

// On messages whose projectile wasn't found. They are tried once more in the next update, when projectiles spawned in
// this one exist.
struct TickDelayTag {};

// Without a LocalPlayerId the owner is compared with -1, so bullets of real players count as
// foreign.
bool IsLocal(engine::World& world, ProjectileId id) {
  const auto* localPlayer = world.Single<net::LocalPlayerId>();
  return id.OwnerId == (localPlayer ? localPlayer->Value : -1);
}
// With predicted tick 110 and interpolation tick 100, a message of tick 105 is due at once for an
// own bullet, but waits five more ticks for one of another player.
uint32_t ReferenceTick(engine::World& world, ProjectileId id, const net::GameTime& time) {
  return IsLocal(world, id) ? time.PredictedTick : time.InterpolationTick;
}
// Returns a projectile with this id that hasn't got the tag yet; null without one. Several can share an id, and each
// gets its own message.
template <class ConfirmedTag>
Entity FindProjectileWithout(const engine::World& world, ProjectileId id) {
  const auto [first, last] = world.Find<ProjectileSpawnSystem>()->Projectiles().equal_range(id.AsValue());
  // Of two bullets with one id, the first message tags one and the second then finds the other.
  // This needs the handlers to add the tag straight to the world: from a command buffer it would
  // come too late, and two messages of the same update would pick the same bullet.
  const auto found =
      std::find_if(first, last, [&](const auto& known) { return !world.Has<ConfirmedTag>(known.second); });
  return found == last ? Entity() : found->second;
}

}  // namespace

// --- ProjectileSpawnMessageClientHandler

void ProjectileSpawnMessageClientHandler::Describe(engine::TypeBuilder<ProjectileSpawnMessageClientHandler>& t) {
  t.Base<engine::System>();
}
void ProjectileSpawnMessageClientHandler::Place(engine::SystemPlace& p) {
  p.In("ProjectileMessageProcessSystemGroup").On(engine::WorldKind::Client, engine::WorldKind::ThinClient);
  p.Requires<net::GlobalGameTime>();
}

void ProjectileSpawnMessageClientHandler::OnCreate() {
  _messages = NewQuery().All<ProjectileSpawnMessage, engine::ReceivedFrom>();
  _owners = NewQuery().All<net::PlayerId>();
}

void ProjectileSpawnMessageClientHandler::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime time = world.Single<net::GlobalGameTime>()->Time;
  Each(_messages, [&](Entity entity) {
    // A copy, because the entity is destroyed below while the message is still in use.
    const ProjectileSpawnMessage message = *world.Get<ProjectileSpawnMessage>(entity);
    // Too early: the message stays and is tried again in the next update.
    if (ReferenceTick(world, message.Id, time) < message.Id.Tick) return;
    // Only own bullets are waited for. A bullet of another player doesn't exist before this
    // message, which is what makes it.
    if (IsLocal(world, message.Id) && !FindProjectileWithout<SpawnConfirmedTag>(world, message.Id) &&
        !world.Has<TickDelayTag>(entity)) {
      world.Add(entity, TickDelayTag());
      return;
    }
    // From here on the message is used up, whether or not a bullet is found, so it can't take
    // effect twice.
    world.Destroy(entity);
    if (IsLocal(world, message.Id)) {
      Confirm(message, time);
    } else {
      Request(message);
    }
  });
}

void ProjectileSpawnMessageClientHandler::Confirm(const ProjectileSpawnMessage& message, const net::GameTime& time) {
  const uint64_t id = message.Id.AsValue();
  const Entity projectile = FindProjectileWithout<SpawnConfirmedTag>(GetWorld(), message.Id);
  // Null only when the second try has failed too. The confirmation is then lost, with one warning
  // for the message.
  if (!projectile)
    return kSpawnLog.Warn("[ProjectileSpawnMessageClientHandler] {0} : Can't find projectile with id {1}",
                          GetWorld().Number(), id);
  GetWorld().Add(projectile, SpawnConfirmedTag());
  if (ProjectilesSystemConfiguration::IsDebugLogEnabled())
    kSpawnLog.Debug("{0} : Confirm projectile with id {1} at tick {2} (interpolation tick {3})", GetWorld().Number(),
                    id, time.PredictedTick, time.InterpolationTick);
}

void ProjectileSpawnMessageClientHandler::Request(const ProjectileSpawnMessage& message) {
  const Entity owner = FindProjectileOwner(message.Id.OwnerId);
  // A missing owner is no reason to drop the bullet: it is requested with a null owner and still
  // flies.
  if (!owner)
    kSpawnLog.Warn("[ProjectileSpawnMessageClientHandler] {0} : Can't find owner of projectile with id {1}",
                   GetWorld().Number(), message.Id.AsValue());
  // Data id, owner id, tick and request index are the four parts of the message's id. They are
  // passed on unchanged so that the bullet can get the same id as on the server, by which its hit
  // message looks for it. Predicted stays false, since this world didn't fire the shot.
  Commands().Add(Commands().Create(), ProjectileSpawnRequest{.DataId = message.Id.DataId,
                                                             .Owner = owner,
                                                             .OwnerId = message.Id.OwnerId,
                                                             .Position = message.Position,
                                                             .Direction = message.Direction,
                                                             .Speed = message.Speed,
                                                             .Gravity = message.Gravity,
                                                             .Zeroing = message.Zeroing,
                                                             .TrailStartDistance = message.TrailStartDistance,
                                                             .TrailZeroingClipping = message.TrailZeroingClipping,
                                                             .CollidesWith = engine::kAllCategories,
                                                             .Tick = message.Id.Tick,
                                                             .RequestIndex = message.Id.RequestIndex});
}

Entity ProjectileSpawnMessageClientHandler::FindProjectileOwner(int32_t ownerId) const {
  Entity owner;
  Each(_owners, [&](Entity entity) {
    // The loop can't be left early, so the first match is kept and later ones are ignored.
    if (!owner && GetWorld().Get<net::PlayerId>(entity)->Value == ownerId) owner = entity;
  });
  return owner;
}

// --- ProjectileHitMessageClientHandler

void ProjectileHitMessageClientHandler::Describe(engine::TypeBuilder<ProjectileHitMessageClientHandler>& t) {
  t.Base<engine::System>();
}
void ProjectileHitMessageClientHandler::Place(engine::SystemPlace& p) {
  p.In("ProjectileMessageProcessSystemGroup").After("ProjectileSpawnMessageClientHandler");
  p.On(engine::WorldKind::Client, engine::WorldKind::ThinClient).Requires<net::GlobalGameTime>();
}

void ProjectileHitMessageClientHandler::OnCreate() {
  _messages = NewQuery().All<ProjectileHitMessage, engine::ReceivedFrom>();
}

void ProjectileHitMessageClientHandler::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime time = world.Single<net::GlobalGameTime>()->Time;
  Each(_messages, [&](Entity entity) {
    const ProjectileHitMessage message = *world.Get<ProjectileHitMessage>(entity);
    if (ReferenceTick(world, message.Id, time) >= message.Tick) Handle(entity, message, time);
  });
}

// Has three outcomes: the message stays for a later update, is dropped with a warning, or is
// applied and destroyed. The caller has already checked that its tick is reached.
void ProjectileHitMessageClientHandler::Handle(Entity entity, const ProjectileHitMessage& message,
                                               const net::GameTime& time) {
  engine::World& world = GetWorld();
  const uint32_t tick = ReferenceTick(world, message.Id, time);
  const Entity projectile = FindProjectileWithout<HitConfirmedTag>(world, message.Id);
  if (!projectile) {
    // The first miss only marks the message. A bullet requested by a spawn message in this same
    // update is still in a command buffer and can't be found yet.
    if (!world.Has<TickDelayTag>(entity)) {
      world.Add(entity, TickDelayTag());
      return;
    }
    world.Destroy(entity);
    return kHitLog.Warn(
        "[ProjectileHitMessageClientHandler] {0} : Can't find projectile with id {1} at tick {2} (interpolated {3})",
        world.Number(), message.Id.AsValue(), tick, time.InterpolationTick);
  }
  // Has to come before the message is destroyed, as a message that isn't ready must survive for
  // the next update.
  if (!IsReady(projectile, message, time)) return;

  world.Destroy(entity);
  world.Add(projectile, HitConfirmedTag());
  if (IsLocal(world, message.Id)) {
    // An own bullet already has its predicted hit and keeps it; the server's position is only
    // compared with it.
    CheckDeviation(projectile, message);
  } else {
    // Bullets of other players get their hit from the server. ProjectileHit is also what the
    // clean-up asks for before it removes a bullet, and ProjectileCollisionInfo is what
    // ProjectileFxSystem reads to show the impact.
    Commands().Add(projectile, ProjectileHit{.Position = message.Position,
                                             .Normal = message.Normal,
                                             .Material = message.Material,
                                             .Tick = message.Tick});
    Commands().Add(projectile,
                   ProjectileCollisionInfo{message.Position, message.Normal, message.Material, message.Tick});
  }
  if (ProjectilesSystemConfiguration::IsDebugLogEnabled())
    kHitLog.Debug("{0} : Confirm projectile hit with id {1} at tick {2} (interpolation tick {3})", world.Number(),
                  message.Id.AsValue(), tick, time.InterpolationTick);
}

// The player's own projectile has to be confirmed, and to hit something on this client, before the server's hit counts.
bool ProjectileHitMessageClientHandler::IsReady(Entity projectile, const ProjectileHitMessage& message,
                                                const net::GameTime& time) const {
  engine::World& world = GetWorld();
  if (!IsLocal(world, message.Id)) return true;
  // The wait has an end: if the confirmation never comes, ProjectileCleanUpSystem removes the
  // bullet, and the message is then dropped like any other without a projectile.
  if (!world.Has<SpawnConfirmedTag>(projectile)) {
    kHitLog.Warn(
        "[ProjectileHitMessageClientHandler] {0} : Wait for confirmation of {1} at tick {2} (interpolated {3})",
        world.Number(), message.Id.AsValue(), time.PredictedTick, time.InterpolationTick);
    return false;
  }
  if (!world.Has<ProjectileHit>(projectile)) {
    kHitLog.Warn(
        "[ProjectileHitMessageClientHandler] {0} : Wait for prediction of projectile hit of {1} at tick {2} "
        "(interpolated {3})",
        world.Number(), message.Id.AsValue(), time.PredictedTick, time.InterpolationTick);
    return false;
  }
  return true;
}

void ProjectileHitMessageClientHandler::CheckDeviation(Entity projectile, const ProjectileHitMessage& message) const {
  if (!ProjectilesSystemConfiguration::ChecksHitDeviation()) return;
  // Read without a null check: IsReady let the message through only because this component exists.
  const engine::Vec3 predicted = GetWorld().Get<ProjectileHit>(projectile)->Position;
  const float deviation = engine::Distance(predicted, message.Position);
  // A predicted hit 0.03 m from the server's passes silently, one 0.08 m away is logged. Neither
  // is moved.
  if (deviation > kPositionDeviation)
    kHitLog.Warn("{0} : Position deviation {1}m is larger than {2}m for projectile {3} predicted {4} received {5}",
                 GetWorld().Number(), deviation, kPositionDeviation, message.Id.AsValue(), predicted, message.Position);
}

}  // namespace battle
