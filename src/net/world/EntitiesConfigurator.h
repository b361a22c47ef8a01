#pragma once

namespace engine {
class World;
}
namespace core {
class ConfigVarManager;
}

namespace net {

// Sets the maximum time by which one update advances a world.
class EntitiesConfigurator {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit EntitiesConfigurator(engine::World& world);

  float MaximumWorldDeltaTime;  // in seconds; the config variable's value until it is set

  void ApplyConfiguration() const;

 private:
  engine::World& _world;
};

}  // namespace net
