#pragma once

#include <cstdint>
#include <unordered_map>

#include "engine/entity/System.h"
#include "engine/math/Types.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// Draws the paths of all bullets since the system was added, green on servers and blue on clients, and straight lines
// in red. Battles add the system when the config variable is set.
class ProjectileDebugDrawSystem final : public engine::System {
 public:
  ENGINE_TYPE(ProjectileDebugDrawSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  static void AddIfEnabled(engine::World& world);

 private:
  struct State {
    engine::Vec3 Start;
    engine::Vec3 Velocity;
    float Gravity = 0;
    float Zeroing = 0;
    uint32_t StartTick = 0;
    uint32_t Tick = 0;  // the last tick that was drawn
  };

  void OnCreate() override;
  void OnUpdate() override;
  void Draw(const State& state, float seconds) const;

  engine::EntityQuery _projectiles;
  std::unordered_map<uint64_t, State> _states;  // by ProjectileId::AsValue
};

}  // namespace battle
