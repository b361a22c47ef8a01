#pragma once

namespace engine {
class ScopeBuilder;
class SystemRegistry;
class World;
}  // namespace engine
namespace core {
class ConfigVarManager;
}

// What the whole program registers at its start, beside Types.h: each function calls those of the libraries, the lowest
// first.
namespace app {

void RegisterSystems(engine::SystemRegistry& r);
void RegisterReplication(engine::World& world);  // for each one, before its first connection
void RegisterConfigVars(core::ConfigVarManager& vars);
void RegisterRepositories(engine::ScopeBuilder& builder);

}  // namespace app
