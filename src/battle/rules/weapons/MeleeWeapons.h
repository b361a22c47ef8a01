#pragma once

#include "battle/rules/projectiles/ProjectileSystemGroups.h"
#include "items/components/WeaponComponents.h"
#include "net/time/GameTime.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
struct CollisionHit;
}

namespace battle {

// On melee weapons, from their items. A swing damages the characters in a sphere in front of the attacker's chest, once
// during the swing, unless a wall hides them from the attacker.
struct MeleeWeaponCharacteristics {
  float AttackDuration = 0;        // seconds, including the cooldown after the hit
  float DamageTimeNormalized = 0;  // the moment of the hit: 0 to 1
  float AttackRange = 0;           // from the chest to the far side of the sphere
  float AttackColliderRadius = 0;
  items::DamageData DamageData;
  items::DamageEffectData DamageEffectData;
  int32_t HitEffectDataId = 0;

  static MeleeWeaponCharacteristics CreateFrom(const items::MeleeWeaponComponentData& data);
};

// Updates melee attacks. The server judges hits by what the attacker saw; clients predict their player's attacks.
class MeleeWeaponUpdateSystem final
    : public net::SystemBaseWithCommandBuffer<EndProjectileProcessEntityCommandBufferSystem> {
 public:
  ENGINE_TYPE(MeleeWeaponUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Update(engine::Entity weapon, const net::GameTime& time);
  void Hit(engine::Entity weapon, uint32_t tick);

  engine::EntityQuery _weapons;
};

// For clients: shows where the blows of the melee weapons in hands hit, if the config variable says so.
class MeleeWeaponDebugDrawSystem final : public engine::System {
 public:
  ENGINE_TYPE(MeleeWeaponDebugDrawSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _weapons;
};

}  // namespace battle
