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

// This library's described types that files, messages or code find by id or name.
void RegisterTypes(engine::TypeRegistry& r);
void RegisterRepositories(core::RepositoryList& repositories);
void RegisterConfigVars(core::ConfigVarManager& vars);
// After those of battle.
void RegisterSystems(engine::SystemRegistry& r);

}  // namespace ai
