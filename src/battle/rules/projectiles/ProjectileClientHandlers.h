#pragma once

#include "battle/rules/projectiles/Projectile.h"
#include "battle/rules/projectiles/ProjectileSystemGroups.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace net {
struct GameTime;
}

// What clients make of the server's messages. Each waits until its tick is shown: the one that is played for bullets of
// the own player, the one at which others are seen for theirs.
namespace battle {

struct ProjectileSpawnMessage;
struct ProjectileHitMessage;

// Confirms the own bullets, and makes those of others.
class ProjectileSpawnMessageClientHandler final
    : public net::SystemBaseWithCommandBuffer<BeginProjectileProcessEntityCommandBufferSystem> {
 public:
  ENGINE_TYPE(ProjectileSpawnMessageClientHandler)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Confirm(const ProjectileSpawnMessage& message, const net::GameTime& time);
  void Request(const ProjectileSpawnMessage& message);
  engine::Entity FindProjectileOwner(int32_t ownerId) const;  // null: it isn't here

  engine::EntityQuery _messages;
  engine::EntityQuery _owners;
};

// Ends the bullets of others, and lets go of the own ones that have ended.
class ProjectileHitMessageClientHandler final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(ProjectileHitMessageClientHandler)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Handle(engine::Entity entity, const ProjectileHitMessage& message, const net::GameTime& time);
  bool IsReady(engine::Entity projectile, const ProjectileHitMessage& message, const net::GameTime& time) const;
  void CheckDeviation(engine::Entity projectile, const ProjectileHitMessage& message) const;

  engine::EntityQuery _messages;
};

}  // namespace battle
