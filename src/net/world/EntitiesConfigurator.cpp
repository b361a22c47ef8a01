/*
 * Limits the time that one update of a world may cover. The constructor copies the config variable
 * into a public field, so RegisterConfigVars must run first. A caller may then change the field,
 * and the world gets the value only through ApplyConfiguration.
 */
#include "net/world/EntitiesConfigurator.h"

#include "core/config/ConfigVarManager.h"
#include "engine/entity/World.h"

namespace net {

namespace {

core::ConfigVar* _maximumWorldDeltaTime;

}

void EntitiesConfigurator::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_maximumWorldDeltaTime, {"entities.maximum_world_delta_time", "0.1",
                                                  "The longest time in seconds that one update brings a world on"});
}

EntitiesConfigurator::EntitiesConfigurator(engine::World& world)
    : MaximumWorldDeltaTime(_maximumWorldDeltaTime->FloatValue()), _world(world) {}

void EntitiesConfigurator::ApplyConfiguration() const {
  _world.SetMaxDelta(MaximumWorldDeltaTime);
}

}  // namespace net
