#pragma once

#include "engine/entity/System.h"
#include "items/data/GameplayConstantsData.h"

namespace battle {

struct WeaponGlow;

// On every firearm: how it fires by itself, and how its WeaponGlow tells of that.
struct AutoShootGeneralSettings {
  items::AutoShootSettings Value;
};

// Lets the weapon in the player's own hands glow while somebody alive is in its sight. Once it glows fully it may fire
// by itself; each shot takes some of the glow. Servers know nothing of it.
class WeaponGlowSystem final : public engine::System {
 public:
  ENGINE_TYPE(WeaponGlowSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  bool IsRunning(engine::Entity weapon) const;
  // How far away somebody alive is; negative for nobody.
  float GetDistanceToTarget(engine::Entity weapon) const;

  engine::EntityQuery _weapons;
};

}  // namespace battle
