/*
 * Sets out which fields of a thrown projectile go over the network, and builds the template entity
 * from which throws are copied. Fields that aren't listed here, such as the projectile's Id or its
 * bounce limit, never reach a client this way, so the code that spawns a throw has to fill them in
 * on each side.
 */
#include "battle/rules/projectiles/GhostProjectile.h"

#include "battle/rules/projectiles/ProjectileState.h"
#include "engine/entity/Transforms.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/Net.h"
#include "engine/replication/Replicas.h"

namespace battle {

void RegisterGhostProjectileLayouts(engine::LayoutRegistry& layouts) {
  using engine::Copies;
  // The flight code trims to the same 10'000 steps.
  const engine::FieldOptions steps = engine::Factor(10'000);
  layouts.Component<GhostProjectile>("GhostProjectile")
      .Field("Owner", &GhostProjectile::Owner)
      .Field("DataId", &GhostProjectile::DataId)
      .Field("CollidesWith", &GhostProjectile::CollidesWith)
      .Field("SpawnTick", &GhostProjectile::SpawnTick)
      .Field("RandomSeed", &GhostProjectile::RandomSeed)
      .Version(0xadebfd5535c9608e);
  // A client that predicts a tick again starts from the server's state, so the flag has to come
  // along with the velocity and the count of touches.
  layouts.Component<GhostProjectileState>("GhostProjectileState")
      .Field("Stopped", &GhostProjectileState::Stopped)
      .SendTo(Copies::Predicted)
      .KeepOn(Copies::Predicted)
      .Version(0xe6028a9cfdc2e7e6);
  layouts.Component<GhostProjectileVelocity>("GhostProjectileVelocity")
      .Field("Value", &GhostProjectileVelocity::Value, engine::Factor(10'000, engine::Smoothing::Extrapolate))
      .SendTo(Copies::Predicted)
      .KeepOn(Copies::Predicted)
      .Version(0x99d04ca18fcde192);
  // Only the count is sent. The limit and VelocityDecreaseFactor must be set alike on server and
  // client, or the predicted bounces differ.
  layouts.Component<GhostBouncingProjectile>("GhostBouncingProjectile")
      .Field("Count", &GhostBouncingProjectile::Count)
      .SendTo(Copies::Predicted)
      .KeepOn(Copies::Predicted)
      .Version(0xe6028a9cfdc2e7e6);
  layouts.Component<GhostProjectileEffectState>("GhostProjectileEffectState")
      .Field("TriggeredTick", &GhostProjectileEffectState::TriggeredTick)
      .Field("Triggered", &GhostProjectileEffectState::Triggered)
      .Version(0xda17a65f6d4853ec);
  layouts.Component<ProjectileCollisionInfo>("ProjectileCollisionInfo")
      .Field("Position", &ProjectileCollisionInfo::Position, steps)
      .Field("Normal", &ProjectileCollisionInfo::Normal, steps)
      .Field("Material", &ProjectileCollisionInfo::Material)
      .Field("Tick", &ProjectileCollisionInfo::Tick)
      .Version(0x9ca6ab359ee35f4e);
}

void AddGhostProjectileTemplate(engine::World& world) {
  // Gravity is positive because the flight code subtracts it from the upward velocity.
  // ProjectileTimer isn't part of the template, so a projectile with a fuse needs it added after
  // the spawn.
  const engine::Entity projectile =
      world.Create(engine::IsTemplate(), engine::Position(), engine::Rotation(), GhostProjectile(),
                   GhostProjectileState(), GhostProjectileVelocity(), GhostBouncingProjectile(),
                   ProjectileGravity{9.81f}, ProjectileCollisionInfo(), GhostProjectileEffectState(),
                   engine::ReplicaSettings{.name = "GhostProjectile", .mode = engine::ReplicaMode::OwnerPredicted});
  world.Net().GetReplicas().AddTemplate(projectile);
  // SpawnProjectileWithId looks for this singleton and returns null as long as it is absent.
  world.SetSingle(GhostProjectileTemplate{projectile});
}

}  // namespace battle
