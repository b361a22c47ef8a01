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

// Like those of battle/raid/Register.h, but only up to this library.
void RegisterStageTypes(engine::TypeRegistry& r);
void RegisterStageRepositories(core::RepositoryList& repositories);
void RegisterStageConfigVars(core::ConfigVarManager& vars);
void RegisterStageSystems(engine::SystemRegistry& r);

}  // namespace battle
