#pragma once

#include "battle/rules/damage/DamageEventSystem.h"

namespace battle {

// Shows the blows of other players, when the client displays the tick in which they struck.
class HitEventMessageClientHandler final
    : public net::SystemBaseWithCommandBuffer<EndProcessDamageEntityCommandBufferSystem> {
 public:
  ENGINE_TYPE(HitEventMessageClientHandler)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _messages;
};

}  // namespace battle
