#include "ai/Register.h"

#include "ai/settings/AiSettings.h"
#include "core/config/ConfigVarManager.h"
#include "core/data/RepositoryList.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/types/TypeRegistry.h"

namespace ai {

void RegisterTypes(engine::TypeRegistry& r) {
  r.Module("ai");
}

void RegisterRepositories(core::RepositoryList& repositories) {
  repositories.Add<AISettingsDataRepository, IAISettingsDataRepository>();
  repositories.Add<AiSoundsSettingsDataRepository, IAiSoundsSettingsDataRepository>();
  repositories.Add<AiWeaponsSettingsDataRepository, IAiWeaponsSettingsDataRepository>();
}

void RegisterConfigVars(core::ConfigVarManager& /*vars*/) {}

void RegisterSystems(engine::SystemRegistry& /*r*/) {}

}  // namespace ai
