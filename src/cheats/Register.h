#pragma once

namespace engine {
class TypeRegistry;
}

namespace core {
class ConfigVarManager;
class RepositoryList;
}  // namespace core

namespace cheats {

// The described types that files, messages or code find by id or name.
void RegisterTypes(engine::TypeRegistry& r);
void RegisterRepositories(core::RepositoryList& repositories);
void RegisterConfigVars(core::ConfigVarManager& vars);

}  // namespace cheats
