#pragma once

#include "engine/entity/System.h"

namespace battle {

// For clients: shows on the models of weapons how they are aimed.
class WeaponVisualUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(WeaponVisualUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _weapons;
};

}  // namespace battle
