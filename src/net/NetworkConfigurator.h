#pragma once

#include <cstdint>

namespace core {
class ConfigVarManager;
}
namespace engine {
class World;
}

namespace net {

// Applies the network settings to worlds.
class NetworkConfigurator {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit NetworkConfigurator(engine::World& world);

  // The values of the config variables, until they are set here.
  bool DistanceImportanceEnabled;
  int32_t DistanceImportanceTileSize;         // metres
  int32_t DistanceImportanceTileBorderWidth;  // objects up to this distance outside a tile still count as inside

  // For servers, when the world is new: sends objects near a player to that player more often than distant ones.
  void ApplyConfiguration() const;

  // For clients and servers, at the start of a battle: sets the tick rates. Tutorial raids run at 30 ticks a second.
  static void ApplyTickRates(engine::World& world, bool isTutorial);
  static bool IsLowServerTickSimulationEnabled();

 private:
  engine::World& _world;
};

}  // namespace net
