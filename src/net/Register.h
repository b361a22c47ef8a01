#pragma once

namespace engine {
class SystemRegistry;
class TypeRegistry;
}  // namespace engine
namespace core {
class ConfigVarManager;
}

namespace net {

// This library's described types that files, messages or code find by id or name.
void RegisterTypes(engine::TypeRegistry& r);
void RegisterConfigVars(core::ConfigVarManager& vars);
// After those of the engine.
void RegisterSystems(engine::SystemRegistry& r);

}  // namespace net
