#pragma once

namespace engine {
class SystemRegistry;
class TypeRegistry;
}  // namespace engine
namespace core {
class ConfigVarManager;
class RepositoryList;
}  // namespace core

namespace ui {

// Registers this library's described types, which templates find by name.
void RegisterTypes(engine::TypeRegistry& r);
void RegisterRepositories(core::RepositoryList& repositories);
void RegisterConfigVars(core::ConfigVarManager& vars);
void RegisterSystems(engine::SystemRegistry& r);

}  // namespace ui
