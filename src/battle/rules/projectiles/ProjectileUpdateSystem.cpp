/*
 * Moves flying bullets along their trajectories in fixed time steps and turns what they meet into
 * damage and an end. OnUpdate runs Fly for predicted and interpolated bullets. Fly asks SampleTime
 * how much flight is due, then searches each step of a predicted bullet for hits, passes them to
 * Hurt, and gives the last one to End. _hits links these methods within one step, while
 * ProjectileState carries the time and the last hit box from update to update. New entities and
 * components go through the command buffer, so they take effect when it is played back.
 */
#include "battle/rules/projectiles/ProjectileUpdateSystem.h"

#include <cmath>
#include <limits>

#include "battle/rules/damage/BodyPartLink.h"
#include "battle/rules/projectiles/DamageHitFromClient.h"
#include "battle/rules/projectiles/ProjectileMessages.h"
#include "battle/rules/projectiles/ProjectileTrajectory.h"
#include "battle/rules/projectiles/ProjectilesSystemConfiguration.h"
#include "battle/rules/state/DamageEvent.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "core/values/MathUtils.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/replication/RemoteCall.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using core::Quantization::Trim;
using engine::Entity;
using engine::Vec3;

namespace {

const engine::Logger kLog = engine::Logger::Get("ProjectileUpdateSystem");

constexpr float kSteps = 10000;
constexpr float kLongestFlight = 30;  // seconds, after which a bullet ends as if it had left the world

// Identifies a hit box of a target, so that a bullet doesn't hurt it twice in a row.
uint64_t ChecksumOf(Entity target, const BodyPartLink& part) {
  // The part id fills the upper half and the hit box type is added below it: id 2 with type 3
  // gives 0x0000000200000003.
  const uint64_t place = (static_cast<uint64_t>(static_cast<uint32_t>(part.Id)) << 32) +
                         static_cast<uint64_t>(static_cast<int64_t>(part.HitBoxType));
  // The shift is done before the xor. It depends on the version, so that a new entity with a
  // reused index usually gets another checksum: version 1 shifts by 33, version 2 by 34.
  return place ^ static_cast<uint64_t>(target.index) << ((target.version + 32) % 64);
}

}  // namespace

void ProjectileUpdateSystem::Describe(engine::TypeBuilder<ProjectileUpdateSystem>& t) {
  t.Base<engine::System>();
}
void ProjectileUpdateSystem::Place(engine::SystemPlace& p) {
  // OnUpdate dereferences GlobalGameTime without a check, so it relies on this requirement.
  // Running after the spawn system lets new bullets be picked up once they exist.
  p.In("ProjectileProcessSystemGroup").After("ProjectileSpawnSystem").Requires<net::GlobalGameTime>();
}

void ProjectileUpdateSystem::OnCreate() {
  // The common part of both queries. Leaving out ProjectileHit is what stops a bullet, because End
  // adds that component.
  const auto flying = [this] {
    return NewQuery()
        .All<ProjectileStaticState, ProjectileState, ProjectileGravity, engine::Position>()
        .None<ProjectileHit>();
  };
  _predicted = flying().All<PredictedTag>();
  _interpolated = flying().All<InterpolatedTag>();
}

void ProjectileUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  // Nothing in the bullet's state changes here, so a later update catches up on the missed time,
  // within the sample limit.
  if (!world.Physics().History().IsReady()) return;
  const net::GameTime time = world.Single<net::GlobalGameTime>()->Time;
  // Only predicted bullets are tested against the bounds, so the work is skipped without them.
  if (!_predicted.IsEmpty()) _worldBounds = ProjectilesSystem::Utils::WorldBounds(world.Physics().Collisions());
  // The two kinds live at different ticks: predicted bullets at the predicted tick, interpolated
  // ones at the tick that is being shown.
  Each(_predicted, [&](Entity projectile) { Fly(projectile, time.PredictedTick, time); });
  Each(_interpolated, [&](Entity projectile) { Fly(projectile, time.InterpolationTick, time); });
}

void ProjectileUpdateSystem::Fly(Entity projectile, uint32_t tick, const net::GameTime& time) {
  engine::World& world = GetWorld();
  const auto& data = *world.Get<ProjectileStaticState>(projectile);
  ProjectileState& state = *world.Get<ProjectileState>(projectile);
  Vec3& position = world.Get<engine::Position>(projectile)->value;
  const float gravity = world.Get<ProjectileGravity>(projectile)->Value;
  const bool isPredicted = world.Has<PredictedTag>(projectile);
  // Null on clients, and for owners without a delay. The bullet then meets the present collision
  // world instead of one from the history.
  const auto* delay = world.IsServer() ? world.Get<engine::CommandDelay>(data.Owner) : nullptr;
  const engine::Physics& physics = world.Physics();
  const Flight flight{.Projectile = projectile,
                      .Data = data,
                      .State = state,
                      .Position = position,
                      .CollisionWorld = delay ? physics.History().At(tick, delay->ticks) : physics.Collisions(),
                      .Tick = tick};

  float remaining = 0;
  // Must run before LastSimulatedTick is overwritten below, because it compares the old value with
  // the new tick.
  float at = SampleTime(data, state, tick, time, remaining);
  const float step = ProjectilesSystemConfiguration::SampleStepTime();
  // Starts in full in each update. That is enough, since an update with a hit ends the bullet, so
  // used power never has to be carried over.
  float power = data.MaterialPiercingPower;
  // Its Tick stays 0 until something is hit, which is the test after the loop.
  ProjectileHit lastHit;
  while (remaining >= step) {
    remaining -= step;
    at += step;
    // The segment starts where the bullet really is. If SampleTime skipped time, the first segment
    // spans the gap in one straight line, so hits in it are still searched.
    const Vec3 from = position;
    // Computed from the start point and the whole flight time rather than from the last position,
    // so rounding errors don't add up over the steps.
    position = ProjectilesSystem::Utils::CalculateBallisticTrajectoryAtZeroing(data.StartPoint, data.Velocity, gravity,
                                                                               data.Zeroing, at);
    // Interpolated bullets only move. They get no hits, damage or end from this system.
    if (!isPredicted) continue;
    _hits.clear();
    power = SearchHits(flight, from, position, power);
    if (_hits.empty() && at > kLongestFlight) {
      AddOutOfWorldHit(flight);
      power = -1;
    }
    // When the client judges the owner's hits, no damage event is made here, but the hits still
    // end the bullet.
    if (!DamageHitFromClientUtils::IsJudgedByClient(GetWorld(), data.Owner)) Hurt(flight);
    if (!_hits.empty()) lastHit = _hits.back();
    // A bullet without power flies on until it hits something.
    if (power <= 0 && !_hits.empty()) break;
  }
  // A hit in an earlier step counts too: a bullet that pierced something and kept some power flies
  // through the remaining steps, and then ends with its last hit.
  if (lastHit.Tick != 0) End(flight, lastHit);
  state.LastSimulatedTick = tick;
  state.LastTickSimulationReminder = Trim(remaining, kSteps);
  if (ProjectilesSystemConfiguration::IsDetailed())
    kLog.Debug("{0} : Projectile with id {1} update at Tick: {2} Position: {3}", world.Number(), data.Id.AsValue(),
               tick, position);
}

// Returns the seconds of flight that were sampled before this update. `remaining` gets the seconds to sample now.
float ProjectileUpdateSystem::SampleTime(const ProjectileStaticState& data, ProjectileState& state, uint32_t tick,
                                         const net::GameTime& time, float& remaining) const {
  const float step = ProjectilesSystemConfiguration::SampleStepTime();
  // The subtraction is unsigned, so the tick must not lie before StartTick.
  const auto sinceStart = [&](uint32_t to) { return time.TickInterval * static_cast<float>(to - data.StartTick); };
  // Rounds down to a whole number of steps, so that the sample times don't depend on the frame
  // rate.
  const auto align = [&](float seconds) { return std::floor(seconds / step) * step; };

  // The flight time that the previous update had reached, which needn't be a whole number of
  // steps.
  const float passed = state.LastTickPassedTime + sinceStart(state.LastSimulatedTick);
  float end = 0;
  // A repeated update of the same tick adds to the time spent in it, while a new tick starts that
  // time afresh.
  if (state.LastSimulatedTick == tick) {
    state.LastTickPassedTime += Trim(time.TickDuration, kSteps);
    end = state.LastTickSimulationReminder + time.TickDuration + passed;
  } else {
    state.LastTickPassedTime = Trim(time.PredictedTickDuration, kSteps);
    end = time.PredictedTickDuration + sinceStart(tick);
  }
  float aligned = align(passed);
  // With a step of 0.01, passed 0.034 and end 0.062, aligned is 0.03 and 0.032 remains. Fly takes
  // three steps to 0.06 and keeps 0.002 as the reminder.
  remaining = end - aligned;

  const float most = static_cast<float>(ProjectilesSystemConfiguration::MaxSamplesPerUpdate());
  const bool logs = ProjectilesSystemConfiguration::IsDebugLogEnabled();
  // Limits the work after a long frame by moving the first sample forward, not by falling behind.
  // With at most 10 steps of 0.01, passed 1.0 and end 1.255, aligned moves from 1.0 to 1.15 and
  // 0.105 remains, which is 10 steps.
  if (std::floor(remaining / step) > most) {
    const float old = std::exchange(aligned, align(end - most * step));
    remaining = end - aligned;
    if (logs)
      kLog.Warn(
          "{0} : Lock max samples count projectile with id {1} at Tick: {2} Old AlignedPassed: {3} New AlignedPassed: "
          "{4} SimulationTime: {5}",
          GetWorld().Number(), data.Id.AsValue(), tick, old, aligned, remaining);
  }
  if (ProjectilesSystemConfiguration::IsDetailed())
    kLog.Debug("{0} : Projectile with id {1} update at Tick: {2} PassedTime: {3} Aligned: {4} FinalTime: {5}",
               GetWorld().Number(), data.Id.AsValue(), tick, passed, aligned, end);
  return aligned;
}

// --- Hits

float ProjectileUpdateSystem::SearchHits(const Flight& flight, Vec3 from, Vec3 to, float power) {
  const engine::World& world = GetWorld();
  const ProjectileStaticState& data = flight.Data;
  // The owner is passed along with the segment. The loop below stops when the power is used up, so
  // it relies on results ordered along the flight.
  HitColliderQuery::QueryAll(world, flight.CollisionWorld, data.Owner, from, to, {.collidesWith = data.CollidesWith},
                             _results);
  if (_results.empty()) {
    // The bounds matter only when the step met nothing. The negative power below then makes Fly
    // leave its loop.
    if (_worldBounds.Contains(to)) return power;
    AddOutOfWorldHit(flight);
    return -1;
  }
  for (const HitColliderQuery::HitResult& result : _results) {
    // The collider's own material goes before that of the whole entity.
    const auto* surface = world.Get<SurfaceMaterial>(result.HitColliderEntity);
    if (!surface) surface = world.Get<SurfaceMaterial>(result.Entity);
    // The share of power before this hit is paid for. Power 100 against resistances 30, 50 and 40
    // gives 1, 0.7 and 0.2, and the third hit stops the bullet at -20. A bullet without piercing
    // power reports 1.
    const float left = data.MaterialPiercingPower > 0 ? power / data.MaterialPiercingPower : 1;
    // Direction is that of the launch, not of the falling bullet, and Distance is the straight
    // line from the start point.
    _hits.push_back({.HitColliderEntity = result.HitColliderEntity,
                     .HitEntity = result.Entity,
                     .Position = Trim(result.Position, kSteps),
                     .Normal = result.SurfaceNormal,
                     .Direction = engine::Normalize(data.Velocity),
                     .Distance = engine::Distance(data.StartPoint, result.Position),
                     .ImpactPowerLeftPercentage = Trim(left, 100),
                     .Material = surface ? surface->Type : 0,
                     .Tick = flight.Tick});
    // A missing material or a resistance of 0 means that nothing gets through, not that piercing
    // is free.
    power -= surface && surface->PiercingResistance != 0 ? static_cast<float>(surface->PiercingResistance)
                                                         : std::numeric_limits<float>::max();
    if (power > 0) continue;
    // Pulls the bullet back from the end of the step to the point of impact. Position refers to
    // the component itself, so this is also what Fly leaves behind.
    flight.Position = result.Position;
    break;
  }
  return power;
}

void ProjectileUpdateSystem::AddOutOfWorldHit(const Flight& flight) {
  // There is no surface to take a normal from, so it points back towards the start. Material -1
  // tells this end from a hit on something without a material, which has 0.
  const Vec3 direction = engine::Normalize(flight.Position - flight.Data.StartPoint);
  _hits.push_back(
      {.Position = flight.Position, .Normal = -direction, .Direction = direction, .Material = -1, .Tick = flight.Tick});
  if (ProjectilesSystemConfiguration::IsDebugLogEnabled())
    kLog.Debug("{0} : Projectile with id {1} goes outside world. {2} world aabb {3}:{4} position {5}",
               GetWorld().Number(), flight.Data.Id.AsValue(), flight.Tick, _worldBounds.Center(),
               _worldBounds.Size() * 0.5f, flight.Position);
}

void ProjectileUpdateSystem::Hurt(const Flight& flight) {
  const engine::World& world = GetWorld();
  const ProjectileStaticState& data = flight.Data;
  const bool logs = ProjectilesSystemConfiguration::IsDebugLogEnabled();
  for (int32_t i = 0; i < static_cast<int32_t>(_hits.size()); ++i) {
    const ProjectileHit& hit = _hits[static_cast<size_t>(i)];
    const auto* link = world.Get<BodyPartLink>(hit.HitColliderEntity);
    // Id -1 stands for a collider that belongs to no body part.
    const BodyPartLink part = link ? *link : BodyPartLink{.Id = -1};
    const uint64_t checksum = ChecksumOf(hit.HitEntity, part);
    // The checksum is stored even for a skipped hit and lasts across steps and updates. Only
    // direct repeats are dropped: boxes A, A, B, A hurt A, B and A.
    if (std::exchange(flight.State.LastHitChecksum, checksum) == checksum) {
      if (logs)
        kLog.Warn(
            "{0} : Projectile with id {1} doubled hit detected at Tick: {2} Target: {3}:{4} BodyPartId: {5} "
            "HitBoxType: {6} hitIndex: {7}",
            world.Number(), data.Id.AsValue(), flight.Tick, hit.HitEntity.index, hit.HitEntity.version, part.Id,
            part.HitBoxType, i);
      continue;
    }
    engine::CommandBuffer& commands = Commands();
    // Each hit becomes an event on an entity of its own. HitIndex counts within one step and
    // includes skipped hits, so it can have gaps and starts again at 0 in the next step.
    commands.Add(commands.Create(), DamageEvent{.Target = hit.HitEntity,
                                                .Assaulter = data.Owner,
                                                .AssaultingItemId = data.SpawnerId,
                                                .RandomSeed = data.RandomSeed,
                                                .Tick = hit.Tick,
                                                .BodyPartId = part.Id,
                                                .HitBoxType = part.HitBoxType,
                                                .HitBoxEntity = hit.HitColliderEntity,
                                                .HitIndex = i,
                                                .ProjectileId = data.Id.AsValue(),
                                                .CartridgeType = data.CartridgeType,
                                                .CartridgeTemplateId = data.CartridgeTemplateId,
                                                .Distance = hit.Distance,
                                                .Direction = hit.Direction,
                                                .HitPosition = hit.Position,
                                                .DamageData = data.DamageData,
                                                .DamageEffectData = data.DamageEffectData,
                                                .ImpactPowerLeftPercentage = hit.ImpactPowerLeftPercentage,
                                                .IsPredicted = world.IsClient()});
    if (logs)
      kLog.Debug(
          "{0} : Projectile with id {1} damage hit detected at Tick: {2} Target: {3}:{4} BodyPartId: {5} HitBoxType: "
          "{6} hitIndex: {7}",
          world.Number(), data.Id.AsValue(), flight.Tick, hit.HitEntity.index, hit.HitEntity.version, part.Id,
          part.HitBoxType, i);
  }
}

void ProjectileUpdateSystem::End(const Flight& flight, const ProjectileHit& hit) {
  engine::CommandBuffer& commands = Commands();
  // Takes the bullet out of both queries, so it flies no further.
  commands.Add(flight.Projectile, hit);
  commands.Add(flight.Projectile, ProjectileCollisionInfo{hit.Position, hit.Normal, hit.Material, hit.Tick});
  // Only the server confirms a hit and tells everyone. On a client the same end remains a
  // prediction without the tag.
  if (GetWorld().IsServer()) {
    commands.Add(flight.Projectile, HitConfirmedTag());
    const ProjectileHitMessage message{flight.Data.Id, hit.Position, hit.Normal, hit.Material, hit.Tick};
    engine::Call(commands, message, engine::ToAll());
  }
  if (ProjectilesSystemConfiguration::IsDebugLogEnabled())
    kLog.Debug("{0} : Projectile with id {1} hit something at Tick: {2} Position: {3} Normal: {4} Material: {5}",
               GetWorld().Number(), flight.Data.Id.AsValue(), flight.Tick, hit.Position, hit.Normal, hit.Material);
}

}  // namespace battle
