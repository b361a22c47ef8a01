/*
 * Shows the impacts and explosions of projectiles with pooled visuals, sounds and decals.
 * Injection stores the pool and the resources as a single component that both systems require.
 * ProjectileFxSystem then reads collisions from bullets and thrown projectiles, and remembers on
 * each entity what it has shown; HitFxSystem uses up separate hit events. Both pass hits through
 * ShowImpact, which plays the sound, spawns the visual and ends with the decal. Decals of bullets
 * are also kept in a list, so that they move along with their surface.
 */
#include "battle/rules/projectiles/ProjectileFxSystem.h"

#include "battle/rules/projectiles/GhostProjectile.h"
#include "battle/rules/projectiles/ProjectileTrajectory.h"
#include "battle/rules/projectiles/ProjectilesResources.h"
#include "battle/rules/world/CollisionCasts.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "battle/stage/sound/PlaySoundEvent.h"
#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/SoundSystem.h"
#include "core/config/ConfigVarManager.h"
#include "engine/base/Random.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/CollisionWorld.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;
using engine::Quat;
using engine::Vec3;
using ProjectilesSystem::Utils::RotationAlong;

namespace {

// A hit on this material still gets its sound and visual; only the decal is left out.
constexpr int32_t kSurfaceWithoutDecals = 4;

// Null until RegisterConfigVars has run; ShowDecal reads it for each decal.
core::ConfigVar* _decalMaxOffset;

// On projectiles: the last collision whose effect was shown.
struct HitFxState {
  Vec3 LastPosition;
  uint32_t LastTick = 0;
};
// On thrown projectiles that have exploded, once the explosion was shown.
struct EffectFxSpawnedTag {};

// True when the collision is too close to the last one shown, in time or place. Thrown projectiles roll and rattle.
bool IsNear(const ProjectileCollisionInfo& collision, const HitFxState& shown) {
  constexpr uint32_t kMinTickDelayBetweenImpactFx = 10;
  constexpr float kMinDistanceBetweenCollisionPoints = 0.1f;
  // After an effect at tick 200, a collision at 209 is dropped wherever it is, and one at 210 is
  // shown if it is at least 0.1 m away. The ticks are unsigned, so the caller first makes sure
  // that the collision is later than the one shown.
  return collision.Tick - shown.LastTick < kMinTickDelayBetweenImpactFx ||
         engine::Distance(collision.Position, shown.LastPosition) < kMinDistanceBetweenCollisionPoints;
}

// Returns null if the hit leaves no decal.
engine::SceneObject* ShowDecal(const ProjectilesFxResources& fx, int32_t dataId, const ImpactFx& impact,
                               const ProjectileCollisionInfo& hit) {
  // The decal of the surface goes before the projectile's own, which only fills the gap.
  const engine::SceneObject* decal = impact.Decal ? &impact.Decal->Root() : fx.Resources->GetDecal(dataId);
  if (!decal || fx.FxSystemMode == FxSystemMode::OnlySounds || hit.Material == kSurfaceWithoutDecals) return nullptr;
  // The decal faces into the surface, turned at random.
  const float spin = engine::PresentationRandom::Float(0, 180);
  // Decals that overlap on one surface get slightly different heights, so they don't flicker
  // through each other.
  const float offset = engine::PresentationRandom::Float(0, _decalMaxOffset->FloatValue());
  return fx.ObjectsPool->Spawn(*decal, {hit.Position + hit.Normal * offset,
                                        RotationAlong(-engine::Normalize(hit.Normal)) * Quat::Euler(0, 0, spin)});
}

// Returns the decal, if any. `direction` is the projectile's; zero for hits without one.
engine::SceneObject* ShowImpact(const ProjectilesFxResources& fx, ISoundSystem* soundSystem, int32_t dataId,
                                const ProjectileCollisionInfo& hit, Vec3 direction) {
  if (hit.Material == -1) return nullptr;
  const ImpactFxContainer* container = fx.Resources->GetImpactFxContainer(dataId);
  // Without a container there is no sound or visual, but ShowDecal can still find the decal of the
  // projectile itself.
  const ImpactFx impact = container ? container->GetFxFor(hit.Material) : ImpactFx();
  const auto* soundEvent = impact.Sound ? impact.Sound->Root().Find<SoundEvent>() : nullptr;
  // Comes before the check of the mode, because sounds are also played in worlds that draw
  // nothing.
  if (soundEvent && soundSystem) soundSystem->Play(*soundEvent, hit.Position, {});
  if (impact.Visual && fx.FxSystemMode == FxSystemMode::Normal) {
    const Vec3 normal = engine::Normalize(hit.Normal);
    const bool isAlongNormal = impact.VisualRotation == ImpactFx::VisualRotationType::SurfaceNormal;
    // A visual of type Direction faces back along the flight: for a bullet flying along (0, 0, 1)
    // it faces (0, 0, -1).
    const Vec3 forward = isAlongNormal ? normal : direction == Vec3() ? -normal : -direction;
    fx.ObjectsPool->Spawn(impact.Visual->Root(), {hit.Position, RotationAlong(forward)});
  }
  return ShowDecal(fx, dataId, impact, hit);
}

void ShowEffect(const ProjectilesFxResources& fx, int32_t dataId, Vec3 position) {
  if (const auto* effect = fx.Resources->GetEffectFx(dataId)) fx.ObjectsPool->Spawn(*effect, {position, Quat()});
}

}  // namespace

// --- Projectiles

void ProjectileFxSystem::Describe(engine::TypeBuilder<ProjectileFxSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void ProjectileFxSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("ProjectilesSimulationSystemGroup");
  p.NeedsServices().Requires<ProjectilesFxResources>();
}
void ProjectileFxSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_decalMaxOffset,
                         {"projectile.decal_max_offset", "0.0005", "0 to value offset for decal to reduce z fighting"});
}

void ProjectileFxSystem::InjectFrom(engine::Scope& scope) {
  const auto* resources = scope.TryGet<ProjectilesResources>();
  auto* objectsPool = scope.TryGet<ObjectsPool>();
  // The single component is then never set here, and both effect systems require it.
  if (!resources || !objectsPool) return;  // thin clients show no effects
  // Must be set before Prepare, whose instances are given this sound system. It may be null;
  // effects are then shown without sound.
  _soundSystem = scope.TryGet<ISoundSystem>();
  const FxSystemMode mode = GetWorld().HasPresentation() ? FxSystemMode::Normal : FxSystemMode::OnlySounds;
  Prepare(GetWorld().SetSingle(ProjectilesFxResources{resources, objectsPool, mode}));
}

void ProjectileFxSystem::Prepare(const ProjectilesFxResources& fx) const {
  const bool isDrawn = fx.FxSystemMode == FxSystemMode::Normal;
  const auto instantiate = [&](const engine::SceneObject& prototype, engine::SceneObject& parent) {
    engine::SceneObject* effect = engine::Instantiate(prototype, &parent);
    if (!effect) return effect;
    // Explosions can carry their own sound, so they are also instantiated where nothing is drawn,
    // but headless.
    effect->SetHeadless(!isDrawn);
    if (auto* sound = effect->Find<PlaySoundEvent>(); sound && _soundSystem) sound->SetSoundSystem(*_soundSystem);
    return effect;
  };
  for (const auto& row : fx.Resources->ProjectilesRepository().GetAllData()) {
    if (const auto* effect = fx.Resources->GetEffectFx(row->Id)) fx.ObjectsPool->Prepare(*effect, instantiate);
    // Impact visuals and decals are never spawned in OnlySounds mode, so pooling them would be
    // wasted.
    if (!isDrawn) continue;
    if (const auto* impact = fx.Resources->GetImpactFxContainer(row->Id)) impact->PrepareFxForPooling(*fx.ObjectsPool);
    if (const auto* decal = fx.Resources->GetDecal(row->Id)) fx.ObjectsPool->Prepare(*decal);
  }
}

void ProjectileFxSystem::OnCreate() {
  _bullets = NewQuery().All<ProjectileStaticState, ProjectileCollisionInfo>();
  _thrown = NewQuery().All<GhostProjectile, ProjectileCollisionInfo>();
  _effects = NewQuery().All<GhostProjectile, GhostProjectileEffectState, engine::Position>().None<EffectFxSpawnedTag>();
}

void ProjectileFxSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const ProjectilesFxResources fx = *world.Single<ProjectilesFxResources>();
  // Decals added later in this update are stored with the current pose of their surface and need
  // no move yet.
  MoveDecals();
  Each(_bullets, [&](Entity bullet) {
    const ProjectileCollisionInfo hit = *world.Get<ProjectileCollisionInfo>(bullet);
    const auto* shown = world.Get<HitFxState>(bullet);
    // The collision stays on the bullet, so its tick tells whether it is new: after tick 50 was
    // shown, 50 is skipped and 51 is shown. A bullet without a state starts from 0.
    if (hit.Tick <= (shown ? shown->LastTick : 0)) return;
    world.Add(bullet, HitFxState{hit.Position, hit.Tick});
    const auto& data = *world.Get<ProjectileStaticState>(bullet);
    // The direction is that of the shot; the bend of the path by gravity isn't taken into account.
    LeaveOnSurface(ShowImpact(fx, _soundSystem, data.Id.DataId, hit, engine::Normalize(data.Velocity)), hit.Position);
  });
  Each(_thrown, [&](Entity projectile) {
    const ProjectileCollisionInfo hit = *world.Get<ProjectileCollisionInfo>(projectile);
    const auto* known = world.Get<HitFxState>(projectile);
    const HitFxState shown = known ? *known : HitFxState();
    if (hit.Tick <= shown.LastTick || IsNear(hit, shown)) return;
    world.Add(projectile, HitFxState{hit.Position, hit.Tick});
    const auto* velocity = world.Get<GhostProjectileVelocity>(projectile);  // only known to the thrower's client
    // The returned decal isn't passed to LeaveOnSurface, so it stays where it was spawned even if
    // the surface moves.
    ShowImpact(fx, _soundSystem, world.Get<GhostProjectile>(projectile)->DataId, hit,
               velocity ? engine::Normalize(velocity->Value) : Vec3());
  });
  Each(_effects, [&](Entity projectile) {
    // Checked before the tag is added, as the tag takes the projectile out of the query for good.
    if (!world.Get<GhostProjectileEffectState>(projectile)->Triggered) return;
    world.Add(projectile, EffectFxSpawnedTag());
    ShowEffect(fx, world.Get<GhostProjectile>(projectile)->DataId, engine::PoseOf(world, projectile).position);
  });
}

// Keeps a decal only if four points, 0.06 m from its centre to each side, all lie within 0.01 m of
// a surface.
void ProjectileFxSystem::LeaveOnSurface(engine::SceneObject* decal, Vec3 position) {
  constexpr float kRadius = 0.06f, kGap = 0.01f;  // metres
  if (!decal) return;
  // An entry left from the decal's earlier use would keep moving it with the old surface as well.
  std::erase_if(_decals, [&](const DecalOnSurface& old) { return old.Decal.Get() == decal; });  // the pool reuses it
  // Built from the forward direction alone, which drops the random spin, so the tested points
  // don't depend on it.
  const Quat onSurface = RotationAlong(engine::ForwardOf(decal->GetTransform().Rotation()));
  engine::CollisionHit surface;
  const auto touches = [&](Vec3 side) {
    const Vec3 edge = position + engine::Rotate(onSurface, side * kRadius);
    // All four tests write to the same hit, so a decal across two surfaces is tied to just one of
    // them.
    return GetWorld().Physics().Collisions().Distance(edge, kGap, kMapRay, surface);
  };
  if (std::ranges::all_of(std::array{Vec3::Right(), -Vec3::Right(), Vec3::Up(), -Vec3::Up()}, touches)) {
    _decals.push_back({decal, surface.entity, engine::PoseOf(GetWorld(), surface.entity)});
  } else {
    ObjectsPool::DestroyObject(*decal);  // on a falling body, an item or a thin railing, it would hang in the air
  }
}

void ProjectileFxSystem::MoveDecals() {
  for (DecalOnSurface& each : _decals) {
    // A decal whose surface no longer exists stays where it was last.
    if (!each.Decal || !GetWorld().Exists(each.Surface)) continue;
    const engine::Pose pose = engine::PoseOf(GetWorld(), each.Surface);
    if (pose == each.SurfacePose) continue;
    engine::Transform& decal = each.Decal->GetTransform();
    // The new pose has to be stored with each move, or the same shift would be added again in
    // every update. If an unrotated surface goes from x = 2 to x = 5, a decal at 2.5 lies 0.5 from
    // its origin and lands at 5.5.
    const engine::Pose old = std::exchange(each.SurfacePose, pose);
    decal.SetPose({engine::TransformPoint(pose, engine::InverseTransformPoint(old, decal.Position())),
                   pose.rotation * engine::Inverse(old.rotation) * decal.Rotation()});
  }
}

// --- HitFxSystem

void HitFxSystem::Describe(engine::TypeBuilder<HitFxSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void HitFxSystem::Place(engine::SystemPlace& p) {
  p.In("LateSimulationGroup").NeedsServices().Requires<ProjectilesFxResources>();
}
void HitFxSystem::InjectFrom(engine::Scope& scope) {
  _soundSystem = scope.TryGet<ISoundSystem>();
}

void HitFxSystem::OnCreate() {
  _hits = NewQuery().All<HitEvent>();
}

void HitFxSystem::OnUpdate() {
  const ProjectilesFxResources fx = *GetWorld().Single<ProjectilesFxResources>();
  Each(_hits, [&](Entity entity) {
    // Recorded before the early return, so events without a material are used up too. The event
    // can still be read until the command buffer is played back.
    Commands().Destroy(entity);
    const HitEvent hit = *GetWorld().Get<HitEvent>(entity);
    if (hit.SurfaceMaterial == -1) return;
    // The event brings no direction, so zero is passed. The decal isn't tracked and won't follow
    // its surface.
    ShowImpact(fx, _soundSystem, hit.EffectDataId,
               {.Position = hit.Position, .Normal = hit.SurfaceNormal, .Material = hit.SurfaceMaterial}, Vec3());
    if (fx.FxSystemMode == FxSystemMode::Normal) ShowEffect(fx, hit.EffectDataId, hit.Position);
  });
}

}  // namespace battle
