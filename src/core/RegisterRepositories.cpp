/*
 * Adds core's repositories to the given list, each as a pair of the class that holds the data and
 * the interface that it stands for.
 */
#include "core/data/NamedIdsScopeRepository.h"
#include "core/data/RepositoryList.h"
#include "core/prefs/LayoutSettings.h"
#include "core/scripting/ScriptData.h"

namespace core {

void RegisterRepositories(RepositoryList& repositories) {
  repositories.Add<BlackboardDataRepository, IBlackboardDataRepository>();
  repositories.Add<GameBehaviorScriptDataRepository, IGameBehaviorScriptDataRepository>();
  repositories.Add<LayoutPresetRepository, ILayoutPresetRepository>();
  repositories.Add<NamedIdsScopeRepository, INamedIdsScopeRepository>();
}

}  // namespace core
