#pragma once

namespace engine {
class LayoutRegistry;
class ScopeBuilder;
class SystemRegistry;
}  // namespace engine
namespace core {
class ConfigVarManager;
}

// What the whole program registers at its start, beside Types.h: each function calls those of the libraries, the lowest
// first.
namespace app {

void RegisterSystems(engine::SystemRegistry& r);
void RegisterLayouts(engine::LayoutRegistry& layouts);  // in each world before its first connection
void RegisterConfigVars(core::ConfigVarManager& vars);
void RegisterRepositories(engine::ScopeBuilder& builder);

}  // namespace app
