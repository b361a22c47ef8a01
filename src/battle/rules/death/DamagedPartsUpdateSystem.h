#pragma once

#include "engine/entity/System.h"

namespace battle {

// For clients: figures show what happens to the parts of their characters' bodies.
class DamagedPartsUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(DamagedPartsUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void UpdateParts(engine::Entity character);
  void ShowDeath(engine::Entity event);

  engine::EntityQuery _characters;
  engine::EntityQuery _deaths;
};

}  // namespace battle
