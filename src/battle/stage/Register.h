#pragma once

namespace engine {
class SystemRegistry;
class TypeRegistry;
}  // namespace engine

namespace core {
class ConfigVarManager;
class RepositoryList;
}  // namespace core

namespace battle {

// Register the types, repositories and config variables of this library.
void RegisterStageTypes(engine::TypeRegistry& r);
void RegisterStageRepositories(core::RepositoryList& repositories);
void RegisterStageConfigVars(core::ConfigVarManager& vars);
void RegisterStageSystems(engine::SystemRegistry& r);

}  // namespace battle
