#pragma once

#include <cstdint>
#include <vector>

#include "battle/rules/projectiles/ProjectileState.h"
#include "battle/rules/projectiles/ProjectileSystemGroups.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "net/time/GameTime.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {

// Moves bullets, in equal steps on servers and clients, and damages the targets of this world's own bullets. For a
// player's shot, other characters stand where the player's client showed them.
class ProjectileUpdateSystem final
    : public net::SystemBaseWithCommandBuffer<EndProjectileProcessEntityCommandBufferSystem> {
 public:
  ENGINE_TYPE(ProjectileUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  // The flight of a bullet in one update.
  struct Flight {
    engine::Entity Projectile;
    const ProjectileStaticState& Data;
    ProjectileState& State;
    engine::Vec3& Position;
    const engine::CollisionWorld& CollisionWorld;
    uint32_t Tick;
  };

  void OnCreate() override;
  void OnUpdate() override;
  void Fly(engine::Entity projectile, uint32_t tick, const net::GameTime& time);
  float SampleTime(const ProjectileStaticState& data, ProjectileState& state, uint32_t tick, const net::GameTime& time,
                   float& remaining) const;
  // Adds the hits between the points to _hits, and returns the piercing power that is left.
  float SearchHits(const Flight& flight, engine::Vec3 from, engine::Vec3 to, float power);
  void AddOutOfWorldHit(const Flight& flight);
  void Hurt(const Flight& flight);
  void End(const Flight& flight, const ProjectileHit& hit);

  engine::EntityQuery _predicted, _interpolated;
  engine::Aabb _worldBounds;
  std::vector<HitColliderQuery::HitResult> _results;
  std::vector<ProjectileHit> _hits;  // of one step
};

}  // namespace battle
