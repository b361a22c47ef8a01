#pragma once

namespace engine {
class TypeRegistry;
}

namespace core {

class ConfigVarManager;

// The described types that files, messages or code find by id or name.
void RegisterTypes(engine::TypeRegistry& r);
void RegisterConfigVars(ConfigVarManager& vars);

}  // namespace core
