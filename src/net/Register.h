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

// This library's described types that files, messages or code find by id or name.
void RegisterTypes(engine::TypeRegistry& r);
void RegisterConfigVars(core::ConfigVarManager& vars);
// After those of the engine.
void RegisterSystems(engine::SystemRegistry& r);
// What travels over the connections of a world; before the first one.
void RegisterLayouts(engine::LayoutRegistry& layouts);

}  // namespace net
