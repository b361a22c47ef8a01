#pragma once

namespace engine {
class TypeRegistry;
}  // namespace engine

namespace core {
class ConfigVarManager;
class RepositoryList;
}  // namespace core

namespace battle {

// Like those of battle/raid/Register.h, but only up to this library.
void RegisterClientTypes(engine::TypeRegistry& r);
void RegisterClientRepositories(core::RepositoryList& repositories);
void RegisterClientConfigVars(core::ConfigVarManager& vars);

}  // namespace battle
