#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "battle/rules/projectiles/Projectile.h"
#include "battle/rules/projectiles/ProjectileSystemGroups.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {

// Makes a bullet of each request, but not again when a tick is played again. The bullets of the server are the true
// ones: it tells everybody.
class ProjectileSpawnSystem final
    : public net::SystemBaseWithCommandBuffer<EndProjectileProcessEntityCommandBufferSystem> {
 public:
  ENGINE_TYPE(ProjectileSpawnSystem)
  static void Place(engine::SystemPlace& p);

  // All bullets that fly or wait for the end to be confirmed, by ProjectileId::AsValue. Kept by
  // ProjectileRegistrationSystem and ProjectileCleanUpSystem. Several shots of one tick share their id.
  using ProjectileMap = std::unordered_multimap<uint64_t, engine::Entity>;
  ProjectileMap& Projectiles() { return _projectiles; }

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Spawn(ProjectileSpawnRequest request);
  bool IsKnown(ProjectileId id);

  engine::EntityQuery _requests;
  ProjectileMap _projectiles;
  std::vector<uint64_t> _requestedIds;  // in this update
};

}  // namespace battle
