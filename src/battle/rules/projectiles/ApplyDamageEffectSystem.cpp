/*
 * Turns the triggered area effects of projectiles into DamageEvent entities, one for each body
 * part that is reached. For a projectile it takes the collision world of the trigger tick, finds
 * the colliders within the radius and casts a ray from the center towards each. Hit boxes on the
 * rays are gathered by owner in _targets, and the events are made from that list afterwards.
 * EffectProcessedTag takes a handled projectile out of the query. The vectors are reused buffers
 * that hold the data of one projectile at a time.
 */
#include "battle/rules/projectiles/ApplyDamageEffectSystem.h"

#include <algorithm>
#include <limits>

#include "battle/rules/damage/BodyPartLink.h"
#include "battle/rules/state/DamageEvent.h"
#include "battle/rules/world/CollisionCasts.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::CollisionHit;
using engine::Entity;
using engine::Vec3;

namespace {

const engine::Logger kLog = engine::Logger::Get("ApplyDamageEffectSystem");

constexpr float kGrenadeMinHitDistance = 0.0001f;
constexpr size_t kMaxBodyPartsPerEntity = 9;
// Rays go slightly past the point that was found, so that rounding can't end them just before its
// surface.
constexpr float kRayOvershoot = 0.001f;

// Hit boxes without a link share the id -1, so Register counts them as one body part of their
// owner.
BodyPartLink PartOf(const engine::World& world, Entity hitBox) {
  const auto* link = world.Get<BodyPartLink>(hitBox);
  return link ? *link : BodyPartLink{.Id = -1};
}

}  // namespace

void ApplyDamageEffectSystem::Describe(engine::TypeBuilder<ApplyDamageEffectSystem>& t) {
  t.Base<engine::System>();
}
void ApplyDamageEffectSystem::Place(engine::SystemPlace& p) {
  p.In("ProjectileApplyEffectSystemGroup").On(engine::WorldKind::Server);
}

void ApplyDamageEffectSystem::OnCreate() {
  _projectiles = NewQuery()
                     .All<GhostProjectile, GhostProjectileEffectState, ProjectileDamageEffect, ProjectileAreaOfEffect,
                          engine::Position>()
                     .None<EffectProcessedTag>();
}

void ApplyDamageEffectSystem::OnUpdate() {
  engine::World& world = GetWorld();
  // Returns before anything is tagged, so triggered projectiles stay in the query for a later
  // update.
  if (!world.Physics().History().IsReady()) return;
  Each(_projectiles, [&](Entity projectile) {
    const auto& effect = *world.Get<GhostProjectileEffectState>(projectile);
    if (!effect.Triggered) return;
    // Added for other shapes too, so that the error below doesn't come back at each update.
    Commands().Add(projectile, EffectProcessedTag());
    if (world.Get<ProjectileAreaOfEffect>(projectile)->AreaType == items::ProjectileAreaOfEffectType::Sphere) {
      Apply(projectile, effect.TriggeredTick);
    } else {
      kLog.Error("Supports only sphere aoe");
    }
  });
}

void ApplyDamageEffectSystem::Apply(Entity projectile, uint32_t tick) {
  const engine::World& world = GetWorld();
  const auto& data = *world.Get<GhostProjectile>(projectile);
  const auto& effect = *world.Get<ProjectileDamageEffect>(projectile);
  const Vec3 center = world.Get<engine::Position>(projectile)->value;
  const auto* delay = world.Get<engine::CommandDelay>(data.Owner);
  // Looks up the colliders for the trigger tick and the owner's command delay, not for the current
  // tick. An owner without the component counts as having no delay.
  const engine::CollisionWorld& collisions = world.Physics().History().At(tick, delay ? delay->ticks : 0);

  _near.clear();
  _targets.clear();
  collisions.Distance(center, world.Get<ProjectileAreaOfEffect>(projectile)->DimensionValue,
                      {.collidesWith = data.CollidesWith}, _near);
  // SearchHits clears and fills _onWay while this loop is still going over _near, so the two can't
  // be one buffer.
  for (const CollisionHit& hit : _near) {
    const Vec3 direction = engine::Normalize(hit.position - center);
    const float distance = engine::Distance(hit.position, center);
    // Each ray starts with the full piercing power; what one ray loses doesn't weaken the next.
    SearchHits(collisions, center, center + direction * (distance + kRayOvershoot), data.CollidesWith,
               effect.MaterialPiercingPower);
  }
  for (const auto& [target, hits] : _targets) {
    // All events of a target share the direction to its first hit, while distance and position
    // belong to the single hit.
    const Vec3 direction = engine::Normalize(hits.front().Position - center);
    for (const Hit& hit : hits) {
      const BodyPartLink part = PartOf(world, hit.HitBox);
      Commands().Add(Commands().Create(), DamageEvent{.Target = target,
                                                      .Assaulter = data.Owner,
                                                      .AssaultingItemId = data.SpawnerId,
                                                      .RandomSeed = data.RandomSeed,
                                                      .Tick = tick,
                                                      .BodyPartId = part.Id,
                                                      .HitBoxType = part.HitBoxType,
                                                      .HitBoxEntity = hit.HitBox,
                                                      .ProjectileId = data.Id.AsValue(),
                                                      .Distance = engine::Distance(center, hit.Position),
                                                      .Direction = direction,
                                                      .HitPosition = hit.Position,
                                                      .DamageData = effect.DamageData,
                                                      .DamageEffectData = effect.DamageEffectData,
                                                      .ImpactPowerLeftPercentage = 1});
    }
  }
  kLog.Info("Apply damage for projectile {0} from tick {1}", data.Id.AsValue(), tick);
}

void ApplyDamageEffectSystem::SearchHits(const engine::CollisionWorld& collisions, Vec3 from, Vec3 to,
                                         uint32_t collidesWith, float power) {
  const engine::World& world = GetWorld();
  _onWay.clear();
  CollisionCasts::RayCastAll(collisions, from, to, _onWay, engine::kAllCategories, collidesWith);
  for (const CollisionHit& hit : _onWay) {
    const bool isHitBox = world.Has<HitColliderOwner>(hit.entity);
    // Ignores the ground that the grenade lies on.
    if (!isHitBox && engine::Distance(from, hit.position) < kGrenadeMinHitDistance) continue;
    // Comes before the power is reduced, so a hit box that stops the ray is still damaged itself.
    if (isHitBox) Register(hit.entity, hit.position);
    const auto* surface = world.Get<SurfaceMaterial>(hit.entity);
    // A missing material or a resistance of 0 stops the ray. Otherwise power runs down in the
    // order of the hits: 30 against resistances of 10 and 25 goes to 20 and then to -5, which ends
    // the ray at the second collider.
    power -= surface && surface->PiercingResistance != 0 ? static_cast<float>(surface->PiercingResistance)
                                                         : std::numeric_limits<float>::max();
    if (power <= 0) return;
  }
}

void ApplyDamageEffectSystem::Register(Entity hitBox, Vec3 position) {
  const engine::World& world = GetWorld();
  const Entity owner = OwnerOf(world, hitBox);
  // New owners are appended, so the events later follow the order of discovery.
  auto target = std::ranges::find(_targets, owner, &std::pair<Entity, std::vector<Hit>>::first);
  if (target == _targets.end()) target = _targets.insert(target, {owner, {}});
  std::vector<Hit>& hits = target->second;
  const int32_t part = PartOf(world, hitBox).Id;
  // Several rays can cross the same body part. The first hit is kept and later ones are dropped,
  // so that one explosion damages a part once.
  if (std::ranges::any_of(hits, [&](const Hit& hit) { return PartOf(world, hit.HitBox).Id == part; })) return;
  // Checked after the search for duplicates: a tenth different part is an error, another hit on
  // one of the nine known parts is not.
  if (hits.size() == kMaxBodyPartsPerEntity) return kLog.Error("Trying to register to many body parts for entity");
  hits.push_back({hitBox, position});
}

}  // namespace battle
