/*
 * Compares an unlock requirement with the progress that three checker interfaces report. CheckAll
 * combines the level, the quests and the shelter modules, while the checks by index answer for a
 * single entry and log nothing. A list that isn't set counts as met. The Items of a requirement
 * have no influence on the result.
 */
#include "items/resources/UnlockRequirement.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace items {

bool UnlockRequirementChecker::CheckAll(const UnlockRequirement& unlockRequirement) const {
  // Stops at the first part that fails, so an account that lacks both the level and a quest gets
  // only the level logged.
  return CheckAccountLevel(unlockRequirement) && CheckQuests(unlockRequirement) &&
         CheckShelterModules(unlockRequirement);
}

// Logs a failure even when called on its own, unlike the checks by index.
bool UnlockRequirementChecker::CheckAccountLevel(const UnlockRequirement& unlockRequirement) const {
  if (_accountChecker.IsLevelReached(unlockRequirement.MinAccountLevel)) return true;
  if (_logger)
    _logger->Error("Account didn't reach required level (Required={Required})", unlockRequirement.MinAccountLevel);
  return false;
}

// The first open quest decides; those after it are neither asked for nor logged. An empty list
// passes, like one that isn't set.
bool UnlockRequirementChecker::CheckQuests(const UnlockRequirement& unlockRequirement) const {
  if (!unlockRequirement.CompletedQuestIds) return true;
  for (const core::UniqueId& questId : *unlockRequirement.CompletedQuestIds) {
    if (_questChecker.IsCompleted(questId)) continue;
    if (_logger) _logger->Error("Quest didn't complete (QuestId={QuestId})", questId);
    return false;
  }
  return true;
}

bool UnlockRequirementChecker::CheckShelterModules(const UnlockRequirement& unlockRequirement) const {
  if (!unlockRequirement.BuiltLeveledShelterModules) return true;
  for (const BuiltLeveledShelterModule& module : *unlockRequirement.BuiltLeveledShelterModules) {
    // The checker gets the whole entry and has to judge MinLevel too, as this loop compares no
    // levels.
    if (_shelterModuleChecker.IsShelterModuleBuilt(module)) continue;
    if (_logger)
      _logger->Error(
          "Shelter module didn't build or low level "
          "(ShelterModuleFoundationId={ShelterModuleFoundationId},MinLevel={MinLevel})",
          module.ShelterModuleFoundationId, module.MinLevel);
    return false;
  }
  return true;
}

bool UnlockRequirementChecker::CheckCompletedQuest(const UnlockRequirement& unlockRequirement,
                                                   size_t questIndex) const {
  const auto& questIds = unlockRequirement.CompletedQuestIds;
  // The order matters: the list must exist and the index must lie inside it before the entry is
  // read. With two quests, index 2 gives true without asking the checker.
  return !questIds || questIndex >= questIds->size() || _questChecker.IsCompleted((*questIds)[questIndex]);
}

bool UnlockRequirementChecker::CheckBuiltLeveledShelterModule(const UnlockRequirement& unlockRequirement,
                                                              size_t moduleIndex) const {
  const auto& modules = unlockRequirement.BuiltLeveledShelterModules;
  // As with quests, an index past the end counts as met.
  return !modules || moduleIndex >= modules->size() ||
         _shelterModuleChecker.IsShelterModuleBuilt((*modules)[moduleIndex]);
}

void BuiltLeveledShelterModule::Describe(engine::TypeBuilder<BuiltLeveledShelterModule>& t) {
  t.Field("ShelterModuleFoundationId", &BuiltLeveledShelterModule::ShelterModuleFoundationId);
  t.Field("MinLevel", &BuiltLeveledShelterModule::MinLevel);
}

void UnlockRequirement::Describe(engine::TypeBuilder<UnlockRequirement>& t) {
  t.Field("MinAccountLevel", &UnlockRequirement::MinAccountLevel);
  t.Field("CompletedQuestIds", &UnlockRequirement::CompletedQuestIds);
  t.Field("BuiltLeveledShelterModules", &UnlockRequirement::BuiltLeveledShelterModules);
  t.Field("Items", &UnlockRequirement::Items);
  t.Field("UnlockRequirementMessage", &UnlockRequirement::UnlockRequirementMessage);
}

}  // namespace items
