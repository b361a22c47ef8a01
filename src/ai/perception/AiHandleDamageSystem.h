#pragma once

#include "engine/entity/System.h"

namespace battle {
struct DamageEvent;
}

namespace ai {

// Tells bots who has hurt them in this tick, and that their own shots have hit.
class AiHandleDamageSystem final : public engine::System {
 public:
  ENGINE_TYPE(AiHandleDamageSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
  void ProcessHit(const battle::DamageEvent& damageEvent);
  void ProcessDamageEvent(const battle::DamageEvent& damageEvent);
};

}  // namespace ai
