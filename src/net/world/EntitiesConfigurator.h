#pragma once

namespace engine {
class World;
}
namespace core {
class ConfigVarManager;
}

namespace net {

// Sets how far one update may bring a world at most.
class EntitiesConfigurator {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit EntitiesConfigurator(engine::World& world);

  float MaximumWorldDeltaTime;  // seconds; as configured, until it is set

  void ApplyConfiguration() const;

 private:
  engine::World& _world;
};

}  // namespace net
