#pragma once

#include <cstdint>
#include <unordered_map>

#include "engine/entity/System.h"
#include "engine/math/Types.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// Draws the way of every bullet that has been there since it was added, and the straight line in red: green on servers,
// blue on clients. Battles add it when the config variable says so.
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
    uint32_t Tick = 0;  // up to which it has flown
  };

  void OnCreate() override;
  void OnUpdate() override;
  void Draw(const State& state, float seconds) const;

  engine::EntityQuery _projectiles;
  std::unordered_map<uint64_t, State> _states;  // by ProjectileId::AsValue
};

}  // namespace battle
