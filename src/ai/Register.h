#pragma once

namespace engine {
class SystemRegistry;
class TypeRegistry;
}  // namespace engine

namespace core {
class ConfigVarManager;
class RepositoryList;
}  // namespace core

namespace ai {

// The described types that files, messages or code find by id or name.
void RegisterTypes(engine::TypeRegistry& r);
void RegisterRepositories(core::RepositoryList& repositories);
void RegisterConfigVars(core::ConfigVarManager& vars);
// Call it after the function of battle.
void RegisterSystems(engine::SystemRegistry& r);

}  // namespace ai
