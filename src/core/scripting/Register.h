#pragma once

namespace engine {
class TypeRegistry;
}

namespace core {

// The nodes, variables and records of scripts that design data names.
void RegisterScriptingTypes(engine::TypeRegistry& r);

}  // namespace core
