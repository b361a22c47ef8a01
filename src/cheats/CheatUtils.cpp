/*
 * Checks that the repositories needed for quest work can be found before a cheat operation relies
 * on them.
 */
#include "cheats/CheatUtils.h"

#include "core/data/LoadableRepositoryManager.h"
#include "engine/log/Log.h"
#include "items/data/GameplayConstantsData.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/spawn/ItemPresets.h"
#include "meta/quests/QuestData.h"
#include "meta/quests/daily/DynamicQuestsPoolData.h"
#include "meta/quests/daily/DynamicQuestsSettingsData.h"

namespace cheats {

bool HasQuestRepositories(const items::ItemsOperationContext& context, const engine::Logger& log) {
  const core::ILoadableRepositoryManager& repositories = context.GetLoadableRepositoryManager();
  // The && chain stops at the first repository that is missing, so later ones are not looked up.
  // It tests only that a repository is there, not that it has rows.
  if (repositories.GetRepository<meta::IQuestDataRepository>() &&
      repositories.GetRepository<items::IGameplayConstantsDataRepository>() &&
      repositories.GetRepository<items::IItemTemplatesRepository>() &&
      repositories.GetRepository<items::IItemPresetDataRepository>() &&
      repositories.GetRepository<meta::IDynamicQuestsSettingsDataRepository>() &&
      repositories.GetRepository<meta::IDynamicQuestsPoolDataRepository>())
    return true;
  // Logged once per failed call, whichever of the six lookups failed.
  log.Error("Can't find repository");
  return false;
}

}  // namespace cheats
