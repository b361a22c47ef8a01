#pragma once

#include "engine/entity/System.h"
#include "engine/math/Types.h"

namespace battle {

// On a client's own character: the last damage that this client has heard of.
struct HealthLocalState {
  engine::Entity Assaulter;  // null: nobody
  uint32_t DamageTick = 0;   // 0: none yet
  engine::Vec3 DamageDirection;
};

class HealthLocalStateUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(HealthLocalStateUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _events;
};

}  // namespace battle
