#pragma once

#include <functional>
#include <span>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "meta/quests/Quest.h"

namespace items {
class IAccountItemsProvider;
class Item;
}  // namespace items

namespace meta {

class RelativeTimeObjective;

// Helpers about quests for screens and raids.
namespace QuestUtils {

// Gets each stage whose objectives are listed, and whether the stage is still closed. Begin with the quest's root for
// active quests, else with -1.
using SetObjectives = std::function<void(int32_t stageIndex, bool hiddenObjective)>;
void AddActiveVisibleObjectives(const QuestStageGroup& stageGroup, const SetObjectives& setObjectives);
void AddActiveVisibleObjectives(const QuestData& questData, int32_t stageParentIndex, bool isQuestCompleted,
                                const SetObjectives& setObjectives);
// The description of the current stage, or of the nearest group around it that has one.
core::LocalizedReference GetActiveStageDescription(const Quest& quest);
// The first RelativeTimeObjective; null without any.
const RelativeTimeObjective* GetTimedObjective(const Quest& quest);

// Whether the player has items that the objective asks for. Adds these items to `itemsForSelector`.
bool HasItemFor(const items::IAccountItemsProvider& itemsProvider, const QuestObjective& objective,
                std::vector<items::Item*>& itemsForSelector);
bool HasItemFor(const items::IAccountItemsProvider& itemsProvider, const Quest& quest,
                std::vector<items::Item*>& itemsForSelector);
bool IsSendButtonAvailable(const QuestObjective& objective);
bool IsTakeButtonAvailable(const QuestObjective& objective);

// Publishes the events of the stages after the quest's progress was changed directly.
void UpdateScriptingAfterManualProgressActualization(const Quest& quest, core::IEventPublisher& eventPublisher);

}  // namespace QuestUtils

namespace QuestGuidelineUtils {

// Shows a reminder if the player has to follow the quest's guideline first. False when the player is free.
bool TryShowGuidelineFollowMessage(std::span<const QuestPtr> playerActiveQuests, core::IEventPublisher& eventManager,
                                   const core::UniqueId& questDataId, bool overrideMessage,
                                   const core::LocalizedReference& localizedMessage);

}  // namespace QuestGuidelineUtils
}  // namespace meta
