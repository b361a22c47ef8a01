#pragma once

namespace engine {
class TypeRegistry;
}  // namespace engine

namespace core {
class ConfigVarManager;
class RepositoryList;
}  // namespace core

namespace battle {

// Register the types, repositories and config variables of this library and of the library below it.
void RegisterClientTypes(engine::TypeRegistry& r);
void RegisterClientRepositories(core::RepositoryList& repositories);
void RegisterClientConfigVars(core::ConfigVarManager& vars);

}  // namespace battle
