/*
 * Turns config variables into network settings of a world. RegisterConfigVars fills the pointers
 * below, and all other functions here read through them without a null check, so it has to run
 * first. Distance importance takes two steps: the constructor copies the variables into public
 * fields, which the owner may change before ApplyConfiguration writes them to the world. Tick
 * rates skip the fields: ApplyTickRates is static and reads the variables anew at each call.
 */
#include "net/NetworkConfigurator.h"

#include "core/config/ConfigVarManager.h"
#include "engine/entity/TickRate.h"
#include "engine/entity/World.h"
#include "engine/replication/Relevancy.h"

namespace net {

namespace {

core::ConfigVar* _distanceImportanceEnabled;
core::ConfigVar* _distanceImportanceTileSize;
core::ConfigVar* _distanceImportanceTileBorderWidth;
core::ConfigVar* _simulationTickRate;
core::ConfigVar* _networkTickRate;
core::ConfigVar* _maximumSimulationStepsPerFrame;
core::ConfigVar* _enableLowServerTickSimulation;

// A negative variable means "not set" and leaves the value alone, while zero counts as a setting.
// With 60 in `value`, -1 keeps 60 and 20 replaces it.
void Override(int32_t& value, const core::ConfigVar& with) {
  if (with.IntValue() >= 0) value = with.IntValue();
}

}  // namespace

void NetworkConfigurator::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_distanceImportanceEnabled,
                         {"network.ghost_distance_importance.enabled", "true", "Enable ghost distance importance"});
  vars.RegisterConfigVar(_distanceImportanceTileSize, {"network.ghost_distance_importance.tile_size", "32",
                                                       "Specifies grid step of ghost distance importance"});
  vars.RegisterConfigVar(_distanceImportanceTileBorderWidth,
                         {"network.ghost_distance_importance.tile_border_width", "4",
                          "Specifies border width of ghost distance importance"});
  vars.RegisterConfigVar(_simulationTickRate, {"network.simulation_tick_rate", "-1", "-1 use defaults - 60"});
  vars.RegisterConfigVar(_networkTickRate, {"network.network_tick_rate", "-1", "-1 use defaults - 60"});
  vars.RegisterConfigVar(_maximumSimulationStepsPerFrame,
                         {"network.maximum_simulations_steps_per_frame", "-1", "-1 use defaults - 4"});
  vars.RegisterConfigVar(
      _enableLowServerTickSimulation,
      {"network.enable_low_server_tick_simulation", "false",
       "Set to true if you want to reduce simulations to 30 ticks per seconds. Used for offline mode"});
}

NetworkConfigurator::NetworkConfigurator(engine::World& world)
    : DistanceImportanceEnabled(_distanceImportanceEnabled->BoolValue()),
      DistanceImportanceTileSize(_distanceImportanceTileSize->IntValue()),
      DistanceImportanceTileBorderWidth(_distanceImportanceTileBorderWidth->IntValue()),
      _world(world) {}

void NetworkConfigurator::ApplyConfiguration() const {
  // Writes nothing when disabled, so a DistanceImportance that the world already has stays.
  if (!DistanceImportanceEnabled) return;
  const auto tile = static_cast<float>(DistanceImportanceTileSize);
  const auto border = static_cast<float>(DistanceImportanceTileBorderWidth);
  // Tiles are cubes with equal borders: the defaults 32 and 4 give {32, 32, 32} and {4, 4, 4}.
  _world.SetSingle(engine::DistanceImportance{{tile, tile, tile}, {}, {border, border, border}});
}

void NetworkConfigurator::ApplyTickRates(engine::World& world, bool isTutorial) {
  const engine::TickRate* current = world.Single<engine::TickRate>();
  // Starts from the world's own rates, so whatever no variable overrides is kept.
  engine::TickRate rate = (current ? *current : engine::TickRate()).Resolved();
  Override(rate.maxStepsPerFrame, *_maximumSimulationStepsPerFrame);
  Override(rate.simulation, *_simulationTickRate);
  Override(rate.network, *_networkTickRate);
  // Has to come last, because it replaces the overrides too: a tutorial gets these rates even when
  // network.simulation_tick_rate is 60.
  if (IsLowServerTickSimulationEnabled() || isTutorial) rate = {30, 30, 4};
  world.SetSingle(rate);
}

bool NetworkConfigurator::IsLowServerTickSimulationEnabled() {
  return _enableLowServerTickSimulation->BoolValue();
}

}  // namespace net
