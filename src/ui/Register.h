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

// Parts of RegisterTypes and RegisterConfigVars: items and the screens that show them; the shelter and its screens;
// the raid.
void RegisterItemsTypes(engine::TypeRegistry& r);
void RegisterShelterTypes(engine::TypeRegistry& r);
void RegisterRaidTypes(engine::TypeRegistry& r);
void RegisterItemsConfigVars(core::ConfigVarManager& vars);
void RegisterShelterConfigVars(core::ConfigVarManager& vars);
void RegisterRaidConfigVars(core::ConfigVarManager& vars);

}  // namespace ui
