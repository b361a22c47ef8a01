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

// What screens and raids ask about quests.
namespace QuestUtils {

// Gives the stages whose objectives are listed, and whether they are still closed. For running quests, begin with the
// root; for others with -1.
using SetObjectives = std::function<void(int32_t stageIndex, bool hiddenObjective)>;
void AddActiveVisibleObjectives(const QuestStageGroup& stageGroup, const SetObjectives& setObjectives);
void AddActiveVisibleObjectives(const QuestData& questData, int32_t stageParentIndex, bool isQuestCompleted,
                                const SetObjectives& setObjectives);
// That of the current stage, or of the nearest group around it that has one.
core::LocalizedReference GetActiveStageDescription(const Quest& quest);
// The first one; null without any.
const RelativeTimeObjective* GetTimedObjective(const Quest& quest);

// Whether the player has something that the objective asks him to hand over, and what.
bool HasItemFor(const items::IAccountItemsProvider& itemsProvider, const QuestObjective& objective,
                std::vector<items::Item*>& itemsForSelector);
bool HasItemFor(const items::IAccountItemsProvider& itemsProvider, const Quest& quest,
                std::vector<items::Item*>& itemsForSelector);
bool IsSendButtonAvailable(const QuestObjective& objective);
bool IsTakeButtonAvailable(const QuestObjective& objective);

// Publishes what the stages have to say after somebody has set the quest's progress by hand.
void UpdateScriptingAfterManualProgressActualization(const Quest& quest, core::IEventPublisher& eventPublisher);

}  // namespace QuestUtils

namespace QuestGuidelineUtils {

// Reminds a player who does something else of what the quest wants of him now. False when it lets him.
bool TryShowGuidelineFollowMessage(std::span<const QuestPtr> playerActiveQuests, core::IEventPublisher& eventManager,
                                   const core::UniqueId& questDataId, bool overrideMessage,
                                   const core::LocalizedReference& localizedMessage);

}  // namespace QuestGuidelineUtils
}  // namespace meta
