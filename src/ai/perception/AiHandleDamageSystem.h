#pragma once

#include "engine/entity/System.h"

namespace battle {
struct DamageEvent;
}

namespace ai {

// Tells bots which characters have hurt them in this tick, and which of their own shots have hit.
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
