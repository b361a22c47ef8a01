#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "battle/rules/projectiles/Projectile.h"
#include "battle/rules/projectiles/ProjectileSystemGroups.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {

// Makes a bullet for each ProjectileSpawnRequest, but only once when a tick is predicted again. The server also tells
// all clients about each bullet.
class ProjectileSpawnSystem final
    : public net::SystemBaseWithCommandBuffer<EndProjectileProcessEntityCommandBufferSystem> {
 public:
  ENGINE_TYPE(ProjectileSpawnSystem)
  static void Place(engine::SystemPlace& p);

  // All bullets that fly or wait for the confirmation of their end, by ProjectileId::AsValue. Updated by
  // ProjectileRegistrationSystem and ProjectileCleanUpSystem. Several shots of one tick share their id, the first one
  // first.
  using ProjectileMap = std::multimap<uint64_t, engine::Entity>;
  ProjectileMap& Projectiles() { return _projectiles; }

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Spawn(ProjectileSpawnRequest request);
  engine::Entity FindKnown(ProjectileId id);

  engine::EntityQuery _requests;
  ProjectileMap _projectiles;
  std::vector<uint64_t> _requestedIds;  // in this update
};

}  // namespace battle
