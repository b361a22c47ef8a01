#pragma once

namespace engine {
class TypeRegistry;
}

namespace core {

// Registers the nodes, variables and records of scripts, which design data refers to.
void RegisterScriptingTypes(engine::TypeRegistry& r);

}  // namespace core
