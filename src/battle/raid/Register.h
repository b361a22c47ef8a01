#pragma once

namespace engine {
class LayoutRegistry;
class SystemRegistry;
class TypeRegistry;
class World;
}  // namespace engine

namespace core {
class ConfigVarManager;
class RepositoryList;
}  // namespace core

namespace battle {

// Register all of `battle`: these functions also call those of the three libraries below this one.

// The described types that files, messages or code find by id or name.
void RegisterTypes(engine::TypeRegistry& r);
void RegisterRepositories(core::RepositoryList& repositories);
void RegisterConfigVars(core::ConfigVarManager& vars);
// Call it after net::RegisterSystems.
void RegisterSystems(engine::SystemRegistry& r);
void RegisterLayouts(engine::LayoutRegistry& layouts);
// Adds the templates of the entities that raids and the shelter replicate. Call it after RegisterLayouts.
void AddReplicaTemplates(engine::World& world);

}  // namespace battle
