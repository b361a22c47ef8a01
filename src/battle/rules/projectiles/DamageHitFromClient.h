#pragma once

#include <unordered_map>
#include <vector>

#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/damage/DamageMessages.h"
#include "battle/rules/projectiles/ProjectileState.h"
#include "battle/rules/projectiles/ProjectileSystemGroups.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class CollisionWorld;
}

// The bullets of players hit what their clients see them hit: the client reports the hit, and the server checks the
// report with its own record of the bullet. Bots' hits are found by the server alone, as are all hits while this is
// switched off.
namespace battle {

namespace DamageHitFromClientUtils {

void RegisterConfigVars(core::ConfigVarManager& vars);
// Decided once, when the world is made.
bool IsEnabled(engine::World& world);
// For servers: whether the shooter's client tells what the shooter's bullets hit. Bots have a connection entity, too,
// but no network.
bool IsJudgedByClient(engine::World& world, engine::Entity shooter);

}  // namespace DamageHitFromClientUtils

// On the shooter's character, on servers: the reports that wait for their tick.
struct DamageHitFromClientBuffer {
  DamageHitFromClientMessage HitFromClientMessage;
  uint32_t Delay = 0;  // how many ticks ago the shooter saw the others
};

class DamageHitFromClientSendSystem final
    : public net::SystemBaseWithCommandBuffer<EndProcessDamageEntityCommandBufferSystem> {
 public:
  ENGINE_TYPE(DamageHitFromClientSendSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _hits;
};

class DamageHitFromClientReceiveSystem final : public engine::System {
 public:
  ENGINE_TYPE(DamageHitFromClientReceiveSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Receive(const DamageHitFromClientMessage& message, engine::Entity connection);

  engine::EntityQuery _messages;
};

// Makes a DamageEvent of each report that is true, as far as the server can tell.
class DamageHitFromClientHandleSystem final
    : public net::SystemBaseWithCommandBuffer<EndProjectileProcessEntityCommandBufferSystem> {
 public:
  ENGINE_TYPE(DamageHitFromClientHandleSystem)
  static void Place(engine::SystemPlace& p);

 private:
  // What a bullet has hit.
  struct Victim {
    int16_t PlayerId = 0;
    int16_t BodyPartId = 0;
    int16_t HitBoxType = 0;
    bool operator==(const Victim&) const = default;
  };
  // A bullet that the server has made. Some are known for a while after their end, since reports come late.
  struct ProjectileCache {
    battle::ProjectileStaticState ProjectileState;
    float Gravity = 0;
    uint32_t LastAliveTick = 0;
    std::vector<Victim> Victims;
    float PowerLeft = 0;  // to pierce more, after the victims
  };

  void OnCreate() override;
  void OnUpdate() override;
  void UpdateProjectilesCache(uint32_t tick);
  void Handle(engine::Entity shooter, const DamageHitFromClientBuffer& report, ProjectileCache& projectile);
  // Returns the reported hit box where the shooter saw it, or null if the bullet can't have hit it then.
  engine::Entity FindHitBox(const DamageHitFromClientBuffer& report, const ProjectileCache& projectile,
                            engine::Entity victim) const;
  // Whether the map lets the bullet fly that long.
  bool IsWayFree(const ProjectileCache& projectile, const engine::CollisionWorld& collisionWorld, float seconds) const;

  engine::EntityQuery _projectiles, _shooters;
  std::unordered_map<uint64_t, ProjectileCache> _projectilesCache;  // by projectile id
};

}  // namespace battle
