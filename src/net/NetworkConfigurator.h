#pragma once

#include <cstdint>

namespace core {
class ConfigVarManager;
}
namespace engine {
class World;
}

namespace net {

// Gives worlds the settings of their network.
class NetworkConfigurator {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit NetworkConfigurator(engine::World& world);

  // As configured, until they are set.
  bool DistanceImportanceEnabled;
  int32_t DistanceImportanceTileSize;         // metres
  int32_t DistanceImportanceTileBorderWidth;  // so far outside a tile something still counts as inside

  // For servers, when the world is new: what is near a player is sent to him more often.
  void ApplyConfiguration() const;

  // For both sides, when a battle begins: how fast the world goes. Raids of the tutorial go at 30 ticks a second.
  static void ApplyTickRates(engine::World& world, bool isTutorial);
  static bool IsLowServerTickSimulationEnabled();

 private:
  engine::World& _world;
};

}  // namespace net
