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

// Register the types, repositories and config variables of this library and of the libraries below it.
void RegisterRulesTypes(engine::TypeRegistry& r);
void RegisterRulesRepositories(core::RepositoryList& repositories);
void RegisterRulesConfigVars(core::ConfigVarManager& vars);
void RegisterRulesSystems(engine::SystemRegistry& r);
void RegisterRulesLayouts(engine::LayoutRegistry& layouts);
void AddRulesReplicaTemplates(engine::World& world);

}  // namespace battle
