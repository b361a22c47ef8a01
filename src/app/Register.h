#pragma once

namespace engine {
class ScopeBuilder;
class SystemRegistry;
class World;
}  // namespace engine
namespace core {
class ConfigVarManager;
}

// Registers the types and handlers of the whole program at its start, beside Types.h: each function calls those of the
// libraries, the lowest first.
namespace app {

void RegisterSystems(engine::SystemRegistry& r);
void RegisterReplication(engine::World& world);  // call it for each world, before the world's first connection
void RegisterConfigVars(core::ConfigVarManager& vars);
void RegisterRepositories(engine::ScopeBuilder& builder);

}  // namespace app
