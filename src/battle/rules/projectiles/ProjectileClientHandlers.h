#pragma once

#include "battle/rules/projectiles/Projectile.h"
#include "battle/rules/projectiles/ProjectileSystemGroups.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace net {
struct GameTime;
}

// Handle the server's messages about bullets on clients. Each message waits until its tick is shown: the predicted tick
// for the player's own bullets, the interpolated tick for those of other players.
namespace battle {

struct ProjectileSpawnMessage;
struct ProjectileHitMessage;

// Confirms the player's own bullets, and makes the bullets of other players.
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
  engine::Entity FindProjectileOwner(int32_t ownerId) const;  // null: the owner isn't in this world

  engine::EntityQuery _messages;
  engine::EntityQuery _owners;
};

// Ends the bullets of other players, and confirms the end of the player's own bullets.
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
