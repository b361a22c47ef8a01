#pragma once

#include <utility>
#include <vector>

#include "battle/rules/projectiles/GhostProjectile.h"
#include "battle/rules/projectiles/ProjectileSystemGroups.h"
#include "engine/physics/CollisionWorld.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {

// For servers: thrown projectiles that explode damage each body part in their radius, also through thin obstacles.
class ApplyDamageEffectSystem final
    : public net::SystemBaseWithCommandBuffer<EndProjectileProcessEntityCommandBufferSystem> {
 public:
  ENGINE_TYPE(ApplyDamageEffectSystem)
  static void Place(engine::SystemPlace& p);

 private:
  struct Hit {
    engine::Entity HitBox;
    engine::Vec3 Position;
  };

  void OnCreate() override;
  void OnUpdate() override;
  void Apply(engine::Entity projectile, uint32_t tick);
  // Adds the hit boxes between the points, until obstacles have used up the piercing power.
  void SearchHits(const engine::CollisionWorld& collisions, engine::Vec3 from, engine::Vec3 to, uint32_t collidesWith,
                  float power);
  void Register(engine::Entity hitBox, engine::Vec3 position);

  engine::EntityQuery _projectiles;
  std::vector<engine::CollisionHit> _near, _onWay;
  std::vector<std::pair<engine::Entity, std::vector<Hit>>> _targets;  // in the order in which they were found
};

}  // namespace battle
