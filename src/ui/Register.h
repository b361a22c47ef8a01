#pragma once

namespace engine {
class TypeRegistry;
}
namespace core {
class ConfigVarManager;
}

namespace ui {

// This library's described types that templates find by name.
void RegisterTypes(engine::TypeRegistry& r);
void RegisterConfigVars(core::ConfigVarManager& vars);

}  // namespace ui
