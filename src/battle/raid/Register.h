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

// All of battle: these functions also call those of the three libraries before this one.

// Described types that files, messages or code find by id or name.
void RegisterTypes(engine::TypeRegistry& r);
void RegisterRepositories(core::RepositoryList& repositories);
void RegisterConfigVars(core::ConfigVarManager& vars);
// After those of net.
void RegisterSystems(engine::SystemRegistry& r);
void RegisterLayouts(engine::LayoutRegistry& layouts);
// What is replicated in raids and in the shelter, once the layouts are there.
void AddReplicaTemplates(engine::World& world);

}  // namespace battle
