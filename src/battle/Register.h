#pragma once

namespace engine {
class TypeRegistry;
}

namespace core {
class ConfigVarManager;
}

namespace battle {

// This library's described types that files, messages or code find by id or name.
void RegisterTypes(engine::TypeRegistry& r);
void RegisterConfigVars(core::ConfigVarManager& vars);

}  // namespace battle
