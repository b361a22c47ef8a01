#pragma once

namespace engine {
class LayoutRegistry;
class SystemRegistry;
class TypeRegistry;
}  // namespace engine
namespace core {
class ConfigVarManager;
}

namespace net {

// The described types that files, messages or code find by id or name.
void RegisterTypes(engine::TypeRegistry& r);
void RegisterConfigVars(core::ConfigVarManager& vars);
// Call it after the function of the engine.
void RegisterSystems(engine::SystemRegistry& r);
// The messages and components that are sent over the connections of a world. Call it before the first connection.
void RegisterLayouts(engine::LayoutRegistry& layouts);

}  // namespace net
