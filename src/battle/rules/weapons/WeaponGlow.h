#pragma once

#include "engine/entity/System.h"
#include "items/data/GameplayConstantsData.h"

namespace battle {

struct WeaponGlow;

// On the entity of every firearm: the settings of its automatic shooting and of its glow.
struct AutoShootGeneralSettings {
  items::AutoShootSettings Value;
};

// Calculates the glow of the weapon in the player's own hands. The glow grows while a living character is in the
// weapon's sight; at full strength automatic shooting may fire, and each shot takes some of the glow. Runs on clients
// only.
class WeaponGlowSystem final : public engine::System {
 public:
  ENGINE_TYPE(WeaponGlowSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  bool IsRunning(engine::Entity weapon) const;
  // The distance in metres to the living character in the weapon's sight; negative without one.
  float GetDistanceToTarget(engine::Entity weapon) const;

  engine::EntityQuery _weapons;
};

}  // namespace battle
