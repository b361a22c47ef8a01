/*
 * Lets clients report which players their bullets hit, and makes the server confirm a report
 * before it becomes damage. The send system turns a client's local DamageEvents into messages, the
 * receive system checks the sender and files the report on the shooter's entity, and the handle
 * system compares it with the bullet's path and the collision world of its tick before it creates
 * the server's DamageEvent. Two things are kept between ticks, the report list on each shooter and
 * the projectile cache, since a report can come before its shot is known or after its bullet has
 * ended.
 */
#include "battle/rules/projectiles/DamageHitFromClient.h"

#include <algorithm>
#include <limits>

#include "battle/rules/damage/BodyPartLink.h"
#include "battle/rules/projectiles/ProjectileTrajectory.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/UserCommands.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "core/config/ConfigVarManager.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/Connection.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/replication/RemoteCall.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;
using engine::Vec3;
using ReportsList = engine::DynamicList<DamageHitFromClientBuffer>;

namespace {

const engine::Logger kReceiveLog = engine::Logger::Get("DamageHitFromClientReceiveSystem");
const engine::Logger kHandleLog = engine::Logger::Get("DamageHitFromClientHandleSystem");

// Null until RegisterConfigVars has run; Tolerance dereferences it, so registration has to come
// before the systems update.
core::ConfigVar* _damageHitFromClientTolerance;

// Metres by which a reported hit may be off: as far as the muzzle of a crouching player is beside his line of sight.
// Where the client sees somebody's edge at the crosshair, the server may see the wall behind him, and let the bullet
// fly there.
constexpr float kTolerance = 0.9f;

uint32_t Tolerance() {
  // The setting must not be negative, as the cast would turn -1 into 4294967295 ticks.
  return static_cast<uint32_t>(_damageHitFromClientTolerance->IntValue());
}

}  // namespace

void DamageHitFromClientUtils::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_damageHitFromClientTolerance, {"damage_system.damage_hit_from_client_tolerance", "16",
                                                         "Sets amount of ticks of damage from client delay"});
}

bool DamageHitFromClientUtils::IsEnabled(engine::World& world) {
  const auto* settings = world.Single<DamageSystemSettings>();
  // A world without the settings singleton counts as switched off.
  return settings && settings->DamageHitsFromClientEnabled;
}

bool DamageHitFromClientUtils::IsJudgedByClient(engine::World& world, Entity shooter) {
  const auto* connection = world.Get<net::PlayerConnection>(shooter);
  // True only on a server, and only for a shooter whose connection has a NetworkId. Bullets of
  // other shooters don't enter the projectile cache, so no report can be matched with them.
  return connection && world.IsServer() && world.Has<engine::NetworkId>(connection->Value) && IsEnabled(world);
}

// --- The client

void DamageHitFromClientSendSystem::Describe(engine::TypeBuilder<DamageHitFromClientSendSystem>& t) {
  t.Base<engine::System>();
}
void DamageHitFromClientSendSystem::Place(engine::SystemPlace& p) {
  p.In("HandleDamageSystemGroup").Before("EndProcessDamageEntityCommandBufferSystem").On(engine::WorldKind::Client);
}

void DamageHitFromClientSendSystem::OnCreate() {
  _hits = NewQuery().All<DamageEvent>();
}

void DamageHitFromClientSendSystem::OnUpdate() {
  if (!DamageHitFromClientUtils::IsEnabled(GetWorld())) return;
  Each(_hits, [this](Entity entity) {
    const DamageEvent& event = *GetWorld().Get<DamageEvent>(entity);
    const int32_t playerId = GetPlayerIdOrNone(GetWorld(), event.Target);
    if (playerId == -1 || event.ProjectileId == 0) return;  // the server decides about melee hits
    // The casts narrow the values to the message's small types. The power becomes a whole
    // percentage with its fraction cut off: 0.756 is sent as 75, and the server reads that as
    // 0.75.
    const DamageHitFromClientMessage message{
        .ProjectileId = event.ProjectileId,
        .HitPosition = event.HitPosition,
        .HitPlayerId = static_cast<int16_t>(playerId),
        .HitBodyPartId = static_cast<int16_t>(event.BodyPartId),
        .HitBoxType = static_cast<int16_t>(event.HitBoxType),
        .HitIndex = static_cast<uint8_t>(event.HitIndex),
        .Tick = event.Tick,
        .ImpactPowerPercentage = static_cast<uint8_t>(event.ImpactPowerLeftPercentage * 100)};
    engine::Call(Commands(), message, engine::ToServer());
  });
}

// --- The server

void DamageHitFromClientReceiveSystem::Describe(engine::TypeBuilder<DamageHitFromClientReceiveSystem>& t) {
  t.Base<engine::System>();
}
void DamageHitFromClientReceiveSystem::Place(engine::SystemPlace& p) {
  p.In("ServerRpcCommandHandleSystemGroup").On(engine::WorldKind::Server).Requires<net::GlobalGameTime>();
}

void DamageHitFromClientReceiveSystem::OnCreate() {
  _messages = NewQuery().All<DamageHitFromClientMessage, engine::ReceivedFrom>();
}

void DamageHitFromClientReceiveSystem::OnUpdate() {
  const bool isEnabled = DamageHitFromClientUtils::IsEnabled(GetWorld());
  Each(_messages, [&](Entity request) {
    // Copied, because the component goes away with the request entity that is destroyed below.
    const DamageHitFromClientMessage message = *GetWorld().Get<DamageHitFromClientMessage>(request);
    const Entity connection = GetWorld().Get<engine::ReceivedFrom>(request)->connection;
    // Happens even when the feature is off, so that messages don't pile up in the query.
    GetWorld().Destroy(request);
    if (isEnabled) Receive(message, connection);
  });
}

// Returns the tick of the character's newest command, 0 without one. Clients with a low frame rate are far ahead of the
// server; the result is limited to the number of commands that the server keeps.
static uint32_t NewestCommandTick(const engine::World& world, Entity character, uint32_t tick) {
  using Commands = engine::CommandRing<UserCommands>;
  const auto* commands = world.Get<Commands>(character);
  // Takes the last entry of the ring as the newest. The cap keeps a command that is very far ahead
  // from stretching the limit in Receive without bound.
  return commands && commands->Count() > 0 ? std::min(commands->Tick(commands->Count() - 1), tick + Commands::kSize)
                                           : 0;
}

void DamageHitFromClientReceiveSystem::Receive(const DamageHitFromClientMessage& message, Entity connection) {
  engine::World& world = GetWorld();
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  // The shooter is read from the projectile id and then has to match the player of the sending
  // connection, so a client can report hits only for projectiles with its own player id.
  const int32_t shooterId = ProjectileId(message.ProjectileId).OwnerId;
  if (!session || shooterId == -1 || session->FindPlayerIdByConnection(connection) != shooterId) return;
  const Entity shooter = session->GetPlayerEntity(shooterId);
  if (!shooter) return;
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  // A report may be ahead of the server by the tolerance or up to the shooter's newest command,
  // whichever is later. At tick 1000 with a tolerance of 16 and a newest command at 1025, tick
  // 1025 is accepted and 1026 is dropped. The sums use 64 bits so that they can't wrap.
  if (message.Tick > std::max(uint64_t{tick} + Tolerance(), uint64_t{NewestCommandTick(world, shooter, tick)}))
    return kReceiveLog.Warn("Damage hit from client received too late (DamageHitTick={0};Tick={1})", message.Tick,
                            tick);
  // Added to the world directly and not through a command buffer, because the list is needed right
  // below.
  if (!world.Has<ReportsList>(shooter)) world.Add(shooter, ReportsList());
  // The report came with the shooter's newest command. Later ones can have another delay, if his frames are uneven.
  const auto* delay = world.Get<engine::CommandDelay>(shooter);
  world.Get<ReportsList>(shooter)->Add({message, delay ? delay->ticks : 0});
}

void DamageHitFromClientHandleSystem::Describe(engine::TypeBuilder<DamageHitFromClientHandleSystem>& t) {
  t.Base<engine::System>();
}
void DamageHitFromClientHandleSystem::Place(engine::SystemPlace& p) {
  // Bullets that have ended must still exist here.
  p.In("ProjectileProcessSystemGroup").After("ProjectileUpdateSystem").On(engine::WorldKind::Server);
  p.Requires<net::GlobalGameTime>();
}

void DamageHitFromClientHandleSystem::OnCreate() {
  _projectiles = NewQuery().All<ProjectileStaticState, ProjectileGravity>();
  _shooters = NewQuery().All<ReportsList>();
}

void DamageHitFromClientHandleSystem::OnUpdate() {
  if (!DamageHitFromClientUtils::IsEnabled(GetWorld())) return;
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  // Has to come before the reports, so that a bullet first seen in this tick can already be
  // matched.
  UpdateProjectilesCache(tick);
  Each(_shooters, [&](Entity shooter) {
    ReportsList& reports = *world.Get<ReportsList>(shooter);
    // The index moves on only when a report is kept, because removing one shifts the next into its
    // place.
    for (int i = 0; i < reports.Count();) {  // in their order: each thing that a bullet pierces weakens it
      // A copy, since the entry is removed from the list before Handle uses it.
      const DamageHitFromClientBuffer report = reports[i];
      const DamageHitFromClientMessage& message = report.HitFromClientMessage;
      // The server hasn't reached this tick yet, so the report waits in the list.
      if (message.Tick > tick) {
        ++i;
        continue;
      }
      // With a tolerance of 16 at tick 1000, a report for 984 is still handled and one for 983 has
      // expired.
      const bool isExpired = uint64_t{message.Tick} + Tolerance() < tick;
      const auto projectile = _projectilesCache.find(message.ProjectileId);
      if (!isExpired && projectile == _projectilesCache.end()) {
        kHandleLog.Debug("Damage hit from client projectile not found (DamageHitTick={0};Tick={1})", message.Tick,
                         tick);
        ++i;
        continue;  // the shot itself may still be on its way
      }
      reports.RemoveAt(i);
      // A report that gets here without having expired has a cache entry, so the iterator is
      // valid. Expired ones are dropped unhandled, which also ends the wait for a shot that never
      // appears.
      if (!isExpired) Handle(shooter, report, projectile->second);
    }
  });
}

void DamageHitFromClientHandleSystem::UpdateProjectilesCache(uint32_t tick) {
  engine::World& world = GetWorld();
  // Entries outlive their bullets, so that late reports still find them: with a tolerance of 16, a
  // bullet last seen at tick 984 is kept at tick 1000 and removed at 1001.
  std::erase_if(_projectilesCache, [&](const auto& entry) { return tick - entry.second.LastAliveTick > Tolerance(); });
  Each(_projectiles, [&](Entity projectile) {
    const auto& state = *world.Get<ProjectileStaticState>(projectile);
    if (!DamageHitFromClientUtils::IsJudgedByClient(world, state.Owner)) return;
    // Leaves an existing entry as it is. Refilling it each tick would give the bullet its full
    // power back after a hit.
    const auto [cached, isNew] = _projectilesCache.try_emplace(state.Id.AsValue());
    if (isNew) {
      cached->second.ProjectileState = state;
      cached->second.Gravity = world.Get<ProjectileGravity>(projectile)->Value;
      cached->second.PowerLeft = state.MaterialPiercingPower;
    }
    // Refreshed for known bullets too, so the tolerance counts from the last tick in which the
    // bullet existed.
    cached->second.LastAliveTick = tick;
  });
}

// Returns the power that a bullet needs to pierce the hit box, or the object itself if only that has a material.
static float PiercingResistanceOf(const engine::World& world, Entity hitBox, Entity object) {
  // The hit box's own material wins over that of the object. Without any, or with a resistance of
  // 0, the result is the largest float, which no bullet gets through.
  const auto* surface = world.Get<SurfaceMaterial>(hitBox);
  if (!surface) surface = world.Get<SurfaceMaterial>(object);
  return surface && surface->PiercingResistance != 0 ? static_cast<float>(surface->PiercingResistance)
                                                     : std::numeric_limits<float>::max();
}

void DamageHitFromClientHandleSystem::Handle(Entity shooter, const DamageHitFromClientBuffer& report,
                                             ProjectileCache& projectile) {
  const DamageHitFromClientMessage& message = report.HitFromClientMessage;
  const BattleSession* session = BattleSessionAccessPoint::Find(GetWorld());
  const Entity target = session ? session->GetPlayerEntity(message.HitPlayerId) : Entity();
  // Player, body part and hit box type together identify a hit, so one bullet can hit several
  // parts of the same player.
  const Victim victim{message.HitPlayerId, message.HitBodyPartId, message.HitBoxType};
  // A bullet hits the same hit box only once.
  if (!target || std::ranges::find(projectile.Victims, victim) != projectile.Victims.end()) return;
  // A bullet without piercing power may still hit its first victim, so the power counts only after
  // an accepted hit.
  const bool isStopped = !projectile.Victims.empty() && projectile.PowerLeft <= 0;
  const Entity hitBox = isStopped ? Entity() : FindHitBox(report, projectile, target);
  if (!hitBox)
    return kHandleLog.Debug("Refused a hit from a client (ProjectileId={ProjectileId};HitPlayerId={HitPlayerId})",
                            message.ProjectileId, message.HitPlayerId);
  // Recorded only for accepted hits: a refused report neither weakens the bullet nor blocks a
  // later report for the same hit box.
  projectile.Victims.push_back(victim);
  // Kept in the cache for the next report: a power of 40 minus a resistance of 15 leaves 25. An
  // impenetrable hit box makes it negative, and further hits of this bullet are refused.
  projectile.PowerLeft -= PiercingResistanceOf(GetWorld(), hitBox, target);

  const ProjectileStaticState& state = projectile.ProjectileState;
  // Damage, cartridge and random seed come from the server's own projectile state. The report
  // supplies the position, body part, hit index, tick and remaining power, which FindHitBox has
  // limited to 100 percent. The direction is that of the starting velocity, not of the bullet at
  // the impact.
  Commands().Add(Commands().Create(),
                 DamageEvent{.Target = target,
                             .Assaulter = shooter,
                             .AssaultingItemId = state.SpawnerId,
                             .RandomSeed = state.RandomSeed,
                             .Tick = message.Tick,
                             .BodyPartId = message.HitBodyPartId,
                             .HitBoxType = message.HitBoxType,
                             .HitIndex = message.HitIndex,
                             .ProjectileId = message.ProjectileId,
                             .CartridgeType = state.CartridgeType,
                             .CartridgeTemplateId = state.CartridgeTemplateId,
                             .Distance = engine::Distance(state.StartPoint, message.HitPosition),
                             .Direction = engine::NormalizeOrZero(state.Velocity),
                             .HitPosition = message.HitPosition,
                             .DamageData = state.DamageData,
                             .DamageEffectData = state.DamageEffectData,
                             .ImpactPowerLeftPercentage = static_cast<float>(message.ImpactPowerPercentage) * 0.01f});
}

// --- Checks of reported hits

static Vec3 PositionAt(const ProjectileStaticState& state, float gravity, float seconds) {
  // Both checks below take their points from here, so they judge the same curved path.
  return ProjectilesSystem::Utils::CalculateBallisticTrajectoryAtZeroing(state.StartPoint, state.Velocity, gravity,
                                                                         state.Zeroing, seconds);
}

// Returns the hit box that the report names if the bullet could have reached it, otherwise an
// empty entity. Cheap checks of the numbers and the path come first, then the search in the
// collision world, and the casts for obstacles last.
Entity DamageHitFromClientHandleSystem::FindHitBox(const DamageHitFromClientBuffer& report,
                                                   const ProjectileCache& projectile, Entity victim) const {
  const DamageHitFromClientMessage& message = report.HitFromClientMessage;
  const engine::World& world = GetWorld();
  const ProjectileStaticState& state = projectile.ProjectileState;
  const float speed = Length(state.Velocity);
  // A hit can't come before the shot, and a speed of 0 would make the division below meaningless.
  if (message.ImpactPowerPercentage > 100 || message.Tick < state.StartTick || speed <= 0) return {};
  // Estimates the flight time from the straight distance and the starting speed: 90 metres at 900
  // metres per second give 0.1 seconds.
  const float seconds = engine::Distance(state.StartPoint, message.HitPosition) / speed;
  const Vec3 onWay = PositionAt(state, projectile.Gravity, seconds);
  if (engine::Distance(onWay, message.HitPosition) > kTolerance) return {};

  // Uses the delay saved with the report, because the shooter's current one may have changed while
  // the report waited.
  const engine::CollisionWorld& seen = world.Physics().History().At(message.Tick, report.Delay);
  std::vector<engine::CollisionHit> near;
  // Searches around the point on the computed path, not around the reported one. Both the hit box
  // and the reported position may be 0.9 metres from it, so they can be up to 1.8 metres apart.
  seen.Distance(onWay, kTolerance, {.collidesWith = state.CollidesWith}, near);
  const auto hitBox = std::ranges::find_if(near, [&](const engine::CollisionHit& hit) {
    const auto* part = world.Get<BodyPartLink>(hit.entity);
    return part && OwnerOf(world, hit.entity) == victim && part->Id == message.HitBodyPartId &&
           part->HitBoxType == message.HitBoxType;
  });
  // The way is checked only when a matching hit box was found, which saves the casts for other
  // reports.
  return hitBox != near.end() && IsWayFree(projectile, seen, seconds) ? hitBox->entity : Entity();
}

bool DamageHitFromClientHandleSystem::IsWayFree(const ProjectileCache& projectile,
                                                const engine::CollisionWorld& collisionWorld, float seconds) const {
  constexpr float kStep = 0.05f;  // seconds: bullets fly nearly straight for that long
  const engine::World& world = GetWorld();
  const ProjectileStaticState& state = projectile.ProjectileState;
  // A local copy: what obstacles take off is worked out again from the muzzle for each report and
  // not stored in the cache. Losses from earlier victims are already included.
  float power = projectile.PowerLeft;
  std::vector<HitColliderQuery::HitResult> results;
  // Follows the curve in straight pieces and stops at the hit, so that walls behind the victim
  // don't count. A flight of 0.12 seconds is checked from 0 to 0.05, to 0.1 and to 0.12. At 0
  // seconds nothing is cast and the way is free.
  for (float from = 0; from < seconds; from += kStep) {
    HitColliderQuery::QueryAll(world, collisionWorld, state.Owner, PositionAt(state, projectile.Gravity, from),
                               PositionAt(state, projectile.Gravity, std::min(from + kStep, seconds)),
                               {.collidesWith = state.CollidesWith}, results);
    for (const HitColliderQuery::HitResult& result : results) {
      if (world.Has<net::PlayerId>(result.Entity)) continue;  // the shooter saw the players at other places
      power -= PiercingResistanceOf(world, result.HitColliderEntity, result.Entity);
      // Using up the power exactly also stops the bullet. The test stands inside the loop, so a
      // bullet that starts without power still has a free way if nothing is in it.
      if (power <= 0) return false;
    }
  }
  return true;
}

}  // namespace battle
