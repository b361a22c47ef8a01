#include "battle/rules/projectiles/ProjectileFxSystem.h"

#include "battle/rules/projectiles/GhostProjectile.h"
#include "battle/rules/projectiles/ProjectileTrajectory.h"
#include "battle/rules/projectiles/ProjectilesResources.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/SoundSystem.h"
#include "core/config/ConfigVarManager.h"
#include "engine/base/Random.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;
using engine::Quat;
using engine::Vec3;
using ProjectilesSystem::Utils::RotationAlong;

namespace {

constexpr int32_t kSurfaceWithoutDecals = 4;

core::ConfigVar* _decalMaxOffset;

// The hit that was shown last.
struct HitFxState {
  Vec3 LastPosition;
  uint32_t LastTick = 0;
};
struct EffectFxSpawnedTag {};

// Thrown projectiles roll and rattle: not all of it is shown.
bool IsNear(const ProjectileCollisionInfo& collision, const HitFxState& shown) {
  constexpr uint32_t kMinTickDelayBetweenImpactFx = 10;
  constexpr float kMinDistanceBetweenCollisionPoints = 0.1f;
  return collision.Tick - shown.LastTick < kMinTickDelayBetweenImpactFx ||
         engine::Distance(collision.Position, shown.LastPosition) < kMinDistanceBetweenCollisionPoints;
}

}  // namespace

void ProjectileFxSystem::Describe(engine::TypeBuilder<ProjectileFxSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ProjectileFxSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").NeedsServices();
}
void ProjectileFxSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_decalMaxOffset,
                         {"projectile.decal_max_offset", "0.0005", "0 to value offset for decal to reduce z fighting"});
}

void ProjectileFxSystem::InjectFrom(engine::Scope& scope) {
  _resources = scope.TryGet<ProjectilesResources>();
  _objectsPool = scope.TryGet<ObjectsPool>();
  _soundSystem = scope.TryGet<ISoundSystem>();
  if (!_resources || !_objectsPool) return SetEnabled(false);  // without scenes
  for (const auto& row : _resources->ProjectilesRepository().GetAllData()) {
    if (const auto* impact = _resources->GetImpactFxContainer(row->Id)) impact->PrepareFxForPooling(*_objectsPool);
    for (const auto* prototype : {_resources->GetDecal(row->Id), _resources->GetEffectFx(row->Id)})
      if (prototype) _objectsPool->Prepare(*prototype);
  }
}

void ProjectileFxSystem::OnCreate() {
  _bullets = NewQuery().All<ProjectileStaticState, ProjectileCollisionInfo>();
  _thrown = NewQuery().All<GhostProjectile, GhostProjectileVelocity, ProjectileCollisionInfo>();
  _effects = NewQuery().All<GhostProjectile, GhostProjectileEffectState>().None<EffectFxSpawnedTag>();
  _hits = NewQuery().All<HitEvent>();
}

void ProjectileFxSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_bullets, [&](Entity projectile) {
    const auto& data = *world.Get<ProjectileStaticState>(projectile);
    ShowCollision(projectile, data.Id.DataId, data.Velocity, false);
  });
  Each(_thrown, [&](Entity projectile) {
    ShowCollision(projectile, world.Get<GhostProjectile>(projectile)->DataId,
                  world.Get<GhostProjectileVelocity>(projectile)->Value, true);
  });
  Each(_effects, [&](Entity projectile) {
    if (!world.Get<GhostProjectileEffectState>(projectile)->Triggered) return;
    world.Add(projectile, EffectFxSpawnedTag());
    if (const auto* effect = _resources->GetEffectFx(world.Get<GhostProjectile>(projectile)->DataId))
      _objectsPool->Spawn(*effect, {engine::PoseOf(world, projectile).position, Quat()});
  });
  Each(_hits, [&](Entity entity) {
    const HitEvent hit = *world.Get<HitEvent>(entity);
    world.Destroy(entity);
    ShowImpact(hit.EffectDataId,
               {.Position = hit.Position, .Normal = hit.SurfaceNormal, .Material = hit.SurfaceMaterial}, Vec3());
    if (const auto* effect = _resources->GetEffectFx(hit.EffectDataId))
      _objectsPool->Spawn(*effect, {hit.Position, Quat()});
  });
}

void ProjectileFxSystem::ShowCollision(Entity projectile, int32_t dataId, Vec3 velocity, bool isThrown) {
  const ProjectileCollisionInfo collision = *GetWorld().Get<ProjectileCollisionInfo>(projectile);
  const auto* known = GetWorld().Get<HitFxState>(projectile);
  const HitFxState shown = known ? *known : HitFxState();
  if (collision.Tick <= shown.LastTick || (isThrown && IsNear(collision, shown))) return;
  GetWorld().Add(projectile, HitFxState{collision.Position, collision.Tick});
  if (collision.Material != -1) ShowImpact(dataId, collision, engine::Normalize(velocity));
}

void ProjectileFxSystem::ShowImpact(int32_t dataId, const ProjectileCollisionInfo& collision, Vec3 direction) {
  const ImpactFxContainer* container = _resources->GetImpactFxContainer(dataId);
  const ImpactFx fx = container ? container->GetFxFor(collision.Material) : ImpactFx();
  const auto* soundEvent = fx.Sound ? fx.Sound->Root().Find<SoundEvent>() : nullptr;
  if (soundEvent && _soundSystem) _soundSystem->Play(*soundEvent, collision.Position, {});
  const Vec3 normal = engine::Normalize(collision.Normal);
  if (fx.Visual) {
    const bool isAlongNormal = fx.VisualRotation == ImpactFx::VisualRotationType::SurfaceNormal;
    const Vec3 forward = isAlongNormal ? normal : direction == Vec3() ? -normal : -direction;
    _objectsPool->Spawn(fx.Visual->Root(), {collision.Position, RotationAlong(forward)});
  }
  const engine::SceneObject* decal = fx.Decal ? &fx.Decal->Root() : _resources->GetDecal(dataId);
  if (!decal || collision.Material == kSurfaceWithoutDecals) return;
  // It faces into the surface, turned at random.
  const float spin = engine::PresentationRandom::Float(0, 180);
  const float offset = engine::PresentationRandom::Float(0, _decalMaxOffset->FloatValue());
  _objectsPool->Spawn(
      *decal, {collision.Position + collision.Normal * offset, RotationAlong(-normal) * Quat::Euler(0, 0, spin)});
}

}  // namespace battle
