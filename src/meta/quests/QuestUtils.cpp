/*
 * Answers questions of the interface about quests and publishes the events that follow from their
 * progress. The functions keep no state: they read a Quest, its QuestProgress or plain QuestData
 * and report through return values, the SetObjectives callback or an event publisher. Most start
 * from the current stage, which is null once the quest is completed, and then walk its objectives
 * or its parent groups. Nothing here changes the progress of a quest.
 */
#include "meta/quests/QuestUtils.h"

#include <algorithm>

#include "items/containers/ItemsContainerUtils.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/quests/objectives/AccountObjectives.h"

namespace meta {

namespace QuestUtils {

void AddActiveVisibleObjectives(const QuestStageGroup& stageGroup, const SetObjectives& setObjectives) {
  // Starting with true keeps the first stage from being hidden. If stage 0 is completed and 1 and
  // 2 are open, 1 is reported as open and 2 as hidden, or 2 is left out if it has
  // HideBeforePreviousCompleted.
  bool isPreviousCompleted = true;
  for (const AbstractQuestStage* stage : stageGroup.Stages) {
    const bool isCompleted = stage->IsCompleted(), isHidden = !isCompleted && !isPreviousCompleted;
    isPreviousCompleted = isCompleted;
    if (isHidden && stage->Data.HideBeforePreviousCompleted) continue;
    if (const auto* group = dynamic_cast<const QuestStageGroup*>(stage)) {
      AddActiveVisibleObjectives(*group, setObjectives);
    } else {
      setObjectives(stage->Index(), isHidden);
    }
  }
}

void AddActiveVisibleObjectives(const QuestData& questData, int32_t stageParentIndex, bool isQuestCompleted,
                                const SetObjectives& setObjectives) {
  const auto count = static_cast<int32_t>(questData.Stages.size());
  const auto parentOf = [&](int32_t i) { return questData.Stages[static_cast<size_t>(i)].ParentStageIndex; };
  // The list has each group before the stages in it.
  for (int32_t i = stageParentIndex + 1; i < count; ++i) {
    if (parentOf(i) != stageParentIndex) continue;
    if (questData.Stages[static_cast<size_t>(i)].HideBeforePreviousCompleted && !isQuestCompleted && i != 0) continue;
    // A stage is a group if the next entry names it as parent. With parents {-1, 0, 0, -1} and a
    // start at -1, stage 0 is a group, so the recursion reports 1 and 2, and this loop then goes
    // on to report 3. Leaving out a group also leaves out its stages, as their parent is never
    // entered.
    if (i + 1 < count && parentOf(i + 1) == i) {
      AddActiveVisibleObjectives(questData, i, isQuestCompleted, setObjectives);
    } else {
      setObjectives(i, i != 0);
    }
  }
}

core::LocalizedReference GetActiveStageDescription(const Quest& quest) {
  // A stage index or parent of -1 becomes a huge size_t, fails the range check and ends the loop
  // with an empty reference. The depth limit ends the walk even if parent links form a circle.
  auto index = static_cast<size_t>(quest.GetCurrentProgress().CurrentStageIndex);
  for (size_t depth = 0; depth < quest.Stages.size() && index < quest.Stages.size(); ++depth) {
    const QuestStageData& data = quest.Stages[index]->Data;
    if (!data.StageLocalizedDescription.IsEmpty()) return data.StageLocalizedDescription;
    index = static_cast<size_t>(data.ParentStageIndex);
  }
  return {};
}

const RelativeTimeObjective* GetTimedObjective(const Quest& quest) {
  for (const auto& stage : quest.Stages)
    for (int32_t i = 0; i < stage->GetObjectivesCount(); ++i)
      if (const auto* timed = engine::As<RelativeTimeObjective>(stage->GetObjective(i))) return timed;
  return nullptr;
}

bool HasItemFor(const items::IAccountItemsProvider& itemsProvider, const QuestObjective& objective,
                std::vector<items::Item*>& itemsForSelector) {
  // This check also guarantees that the cast to GiveItemObjective below isn't null. When it fails,
  // `itemsForSelector` keeps its old content; otherwise the list is cleared and holds only items
  // for this objective.
  if (!IsSendButtonAvailable(objective)) return false;
  itemsForSelector.clear();
  const items::ItemsFilterPtr& filter = engine::As<GiveItemObjective>(&objective)->ItemsFilter;
  items::ItemsContainerUtils::GatherItemsSendToQuestGiverRecursively(
      itemsProvider.Equipment(), itemsProvider.Inventory(), filter.get(), itemsForSelector);
  return !itemsForSelector.empty();
}

bool HasItemFor(const items::IAccountItemsProvider& itemsProvider, const Quest& quest,
                std::vector<items::Item*>& itemsForSelector) {
  const AbstractQuestStage* stage = quest.GetCurrentProgress().GetCurrentStageIfNotCompleted();
  // Stops at the first objective with matching items, so the list never mixes the items of two
  // objectives. A completed quest has no current stage and gives false.
  for (int32_t i = 0; stage && i < stage->GetObjectivesCount(); ++i)
    if (HasItemFor(itemsProvider, *stage->GetObjective(i), itemsForSelector)) return true;
  return false;
}

bool IsSendButtonAvailable(const QuestObjective& objective) {
  return engine::As<GiveItemObjective>(&objective) && !objective.IsCompleted();
}

bool IsTakeButtonAvailable(const QuestObjective& objective) {
  return engine::As<TakeItemsObjective>(&objective) && !objective.IsCompleted();
}

// Acts only if the quest is completed or its current stage has just started; progress in the
// middle of a stage publishes nothing. If stage 2 has just started, the completion events of 1
// come first, then the objectives of 2 are initialized, then its activation events follow. Stage 0
// has no stage before it.
void UpdateScriptingAfterManualProgressActualization(const Quest& quest, core::IEventPublisher& eventPublisher) {
  const QuestProgress progress = quest.GetCurrentProgress();
  const int32_t current = progress.CurrentStageIndex;
  if (!progress.Stage) return;
  if (progress.IsCompleted) {
    ScriptingEventsUtils::PublishEventsOnStageCompletion(quest, current, eventPublisher);
  } else if (progress.IsStageJustStarted()) {
    if (current > 0) ScriptingEventsUtils::PublishEventsOnStageCompletion(quest, current - 1, eventPublisher);
    ScriptingEventsUtils::InitializeObjectivesOnStageActivation(quest, current);
    ScriptingEventsUtils::PublishEventsOnStageActivation(quest, current, eventPublisher);
  }
}

}  // namespace QuestUtils

bool QuestGuidelineUtils::TryShowGuidelineFollowMessage(std::span<const QuestPtr> playerActiveQuests,
                                                        core::IEventPublisher& eventManager,
                                                        const core::UniqueId& questDataId, bool overrideMessage,
                                                        const core::LocalizedReference& localizedMessage) {
  if (questDataId.IsEmpty()) return false;
  const auto quest = std::ranges::find(playerActiveQuests, questDataId, [](const QuestPtr& q) { return q->DataId(); });
  const AbstractQuestStage* stage =
      quest == playerActiveQuests.end() ? nullptr : (*quest)->GetCurrentProgress().GetCurrentStageIfNotCompleted();
  for (int32_t i = 0; stage && i < stage->GetObjectivesCount(); ++i) {
    const QuestObjective& objective = *stage->GetObjective(i);
    const QuestObjective::ReadonlyData& data = *objective.Data;
    // The first open objective that requires the guideline decides: one message is published and
    // the search ends, so several such objectives don't produce several messages.
    if (objective.IsCompleted() || !data.FollowGuidelineRequired) continue;
    ShowQuestMessageBoxEventArgs message;
    message.Message = overrideMessage ? localizedMessage : data.FollowGuidelineLocalizedMessage;
    // Without a configuration in the data, the message keeps its default one.
    if (data.FollowGuidelineMessageConfiguration) message.Configuration = *data.FollowGuidelineMessageConfiguration;
    message.DisableInBattleSession = stage->Data.HideInBattleSession;
    eventManager.Publish(std::move(message));
    return true;
  }
  return false;
}

}  // namespace meta
