#pragma once

#include "engine/entity/CommandPoint.h"
#include "engine/scene/Component.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// For developers: draws the ways of all characters, green as the client has them and blue as the server does. Every
// fifth tick has a larger dot, yellow or magenta. Battles have the system if character.movement_debug_draw_enable is
// set when they begin.
class MovementDebugDrawSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(MovementDebugDrawSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  static void AddIfEnabled(engine::World& world);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _new;
  engine::EntityQuery _drawn;
};

// For developers: keeps the animator of its object from moving the object, and logs how it would have moved.
class OnAnimatorMoveFakeHandler final : public engine::Component {
 public:
  ENGINE_TYPE(OnAnimatorMoveFakeHandler)
  bool OnRootMotion() override;
};

}  // namespace battle
