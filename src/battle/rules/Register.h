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

// Like those of battle/raid/Register.h, but only up to this library.
void RegisterRulesTypes(engine::TypeRegistry& r);
void RegisterRulesRepositories(core::RepositoryList& repositories);
void RegisterRulesConfigVars(core::ConfigVarManager& vars);
void RegisterRulesSystems(engine::SystemRegistry& r);
void RegisterRulesLayouts(engine::LayoutRegistry& layouts);
void AddRulesReplicaTemplates(engine::World& world);

}  // namespace battle
