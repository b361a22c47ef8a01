/*
 * Follows a quest through its stages: finds the current one, applies events to it and moves on
 * through stages that are fulfilled already. Stages owns all stages in a flat list by index, while
 * Root and the groups link the same objects into a tree. An index of -1 means no parent, or no
 * active stage. After an event has gone down the tree, the quest starts again from the stage that
 * was current before it, publishes scripting events and prepares the objectives of the stages that
 * follow. Free functions at the end navigate the tree.
 */
#include "meta/quests/Quest.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "meta/quests/QuestModifiers.h"

namespace meta {

static const engine::Logger kLog = engine::Logger::Get("Quest");

// Members are set in the order of their declaration. Root receives a quest whose Data, Id and
// Stages are ready but whose _overrideRewards isn't, so its constructor must not read the
// overrides.
Quest::Quest(const core::UniqueId& id, QuestDataPtr data, std::vector<std::unique_ptr<AbstractQuestStage>> stages,
             RewardOverrides overrideRewards)
    : Data(std::move(data)),
      Id(id),
      Stages(std::move(stages)),
      Root(*this),
      _overrideRewards(std::move(overrideRewards)) {}

AbstractQuestStage* Quest::GetStage(int32_t index) const {
  if (index >= 0 && static_cast<size_t>(index) < Stages.size()) return Stages[static_cast<size_t>(index)].get();
  kLog.Error(
      "Stage index is out of bounds of quest stages (stageIndex={StageIndex};stagesCount={StagesCount};"
      "questId={QuestId};questDataId={QuestDataId})",
      index, Stages.size(), Id, DataId());
  return nullptr;
}

QuestObjective* Quest::GetObjective(int32_t stageIndex, int32_t objectiveIndex) const {
  const AbstractQuestStage* stage = GetStage(stageIndex);
  return stage ? stage->GetObjective(objectiveIndex) : nullptr;
}

QuestProgress Quest::GetCurrentProgress() const {
  const int32_t active = Root.GetActiveStageIndex();
  // With three stages, an active index of 1 gives stage 1, not completed; -1 gives stage 2,
  // completed.
  QuestProgress progress{.CurrentStageIndex = active < 0 ? static_cast<int32_t>(Stages.size()) - 1 : active,
                         .IsCompleted = active < 0};
  progress.Stage = GetStage(progress.CurrentStageIndex);
  // Reached by a quest without stages, where the index above is -1. It counts as completed, with
  // no stage and index 0.
  if (!progress.Stage) return {.IsCompleted = true};
  for (int32_t i = 0; i < progress.Stage->GetObjectivesCount(); ++i) {
    const QuestObjective& objective = *progress.Stage->GetObjective(i);
    // Objectives 0 and 2 complete give 1 | 4 = 5. Objective 32 shares bit 0 with objective 0,
    // because a shift by 32 would be undefined.
    const uint32_t bit = 1u << (i % 32);
    if (objective.IsCompleted()) progress.StageCompletedObjectives |= bit;
    if (objective.Progress() == objective.TargetProgress()) progress.StageCompletedObjectivesForNotifications |= bit;
  }
  return progress;
}

// Asks no stages inside groups: a complete group can leave out those that can be skipped.
bool Quest::IsCompleted() const {
  return std::ranges::all_of(Root.Stages, &AbstractQuestStage::IsCompleted);
}

// The weakest root stage decides: Fully and Partially give Partially, and a single None makes the
// whole quest None. Without stages the result is None, although IsCompleted() is true then.
QuestCompletionType Quest::GetCompletionType() const {
  auto type = Stages.empty() ? QuestCompletionType::None : QuestCompletionType::Fully;
  for (const AbstractQuestStage* stage : Root.Stages) {
    const QuestCompletionType stageType = stage->GetCompletionType();
    if (stageType == QuestCompletionType::None) return QuestCompletionType::None;
    if (stageType == QuestCompletionType::Partially) type = QuestCompletionType::Partially;
  }
  return type;
}

bool Quest::HasOverrides() const {
  // Tests only whether reward overrides are set, so an empty set counts here, while GetReward()
  // ignores it.
  return _overrideRewards || std::ranges::any_of(Stages, [](const auto& stage) { return stage->HasOverrides(); });
}

std::optional<QuestData::Reward> Quest::GetReward(QuestCompletionType completionType) const {
  if (!_overrideRewards || _overrideRewards->IsEmpty()) return Data->GetReward(completionType);
  // Overrides that aren't empty replace the data's rewards as a whole. A completion type missing
  // from them gives no reward, without falling back to the data.
  const QuestData::Reward* reward = _overrideRewards->Find(completionType);
  return reward ? std::optional(*reward) : std::nullopt;
}

bool Quest::TryChangeProgress(const ChangeQuestProgressContext& context) {
  // Must be taken before the event: afterwards the current stage may already be the next one, and
  // the completion of the old one would go unnoticed.
  const QuestProgress before = GetCurrentProgress();
  if (!Root.TryChangeProgress(context)) return false;
  CheckProgressOfNextStages(before, context.StageProgressChecker, context.EventPublisher);
  return true;
}

void Quest::UpdateNewStagesProgressIfNeed(IStageProgressChecker* progressChecker,
                                          core::IEventPublisher* eventPublisher) {
  // Starts at the current stage, which gets no activation events or initialization from this call;
  // only stages that follow it do.
  CheckProgressOfNextStages(GetCurrentProgress(), progressChecker, eventPublisher);
}

// Each round settles one stage and then activates the next. If an event completes stage 0 and the
// checker finds stage 1 fulfilled, it publishes completion of 0, activation of 1, completion of 1
// and activation of 2, then stops at 2 if that is still open.
void Quest::CheckProgressOfNextStages(const QuestProgress& progress, IStageProgressChecker* stageProgressChecker,
                                      core::IEventPublisher* eventPublisher) {
  if (!stageProgressChecker && !eventPublisher) return;
  AbstractQuestStage* stage = progress.GetCurrentStageIfNotCompleted();
  while (stage) {
    if (stageProgressChecker) {
      for (int32_t i = 0; i < stage->GetObjectivesCount(); ++i) {
        QuestObjective& objective = *stage->GetObjective(i);
        // No value means that the checker has nothing to say about this objective, which then
        // keeps its progress.
        if (const std::optional<int64_t> reached = stageProgressChecker->GetProgress(objective))
          objective.SetProgressManually(*reached);
      }
    }
    if (!stage->IsCompleted() && !stage->IsSkipped()) return;
    // No completion events go out for the skipped stage itself. The last stage completed without a
    // skip takes its place, and if there is none, the walk ends.
    if (stage->IsSkipped()) stage = QuestExtensions::GetLastCompletedStageWithObjectives(*this);
    if (!stage) return;
    if (eventPublisher) ScriptingEventsUtils::PublishEventsOnStageCompletion(*this, stage->Index(), *eventPublisher);

    // Asked anew in each round, since completing a stage changes which one is active.
    stage = GetCurrentProgress().GetCurrentStageIfNotCompleted();
    if (!stage) return;
    // Before the activation events, so that these are published with the objectives already
    // initialized. The next round then lets the checker set their progress.
    ScriptingEventsUtils::InitializeObjectivesOnStageActivation(*this, stage->Index());
    if (eventPublisher) ScriptingEventsUtils::PublishEventsOnStageActivation(*this, stage->Index(), *eventPublisher);
  }
}

void Quest::ForceComplete() {
  for (const auto& stage : Stages) stage->ForceComplete();
}

namespace QuestExtensions {

AbstractQuestStage* GetRootStage(const Quest& quest, int32_t stageIndex) {
  // Limits the depth, because groups in faulty data may contain each other.
  for (size_t depth = 0; depth < quest.Stages.size(); ++depth) {
    if (stageIndex < 0 || static_cast<size_t>(stageIndex) >= quest.Stages.size()) return nullptr;
    AbstractQuestStage* stage = quest.Stages[static_cast<size_t>(stageIndex)].get();
    if (stage->ParentStageIndex() == -1) return stage;
    stageIndex = stage->ParentStageIndex();
  }
  return nullptr;
}

AbstractQuestStage* GetNextRootStage(const Quest& quest, int32_t stageIndex) {
  // For an unknown index GetRootStage() gives null, which matches no root stage, so the result is
  // null as well.
  const auto root = std::ranges::find(quest.Root.Stages, GetRootStage(quest, stageIndex));
  return root == quest.Root.Stages.end() || root + 1 == quest.Root.Stages.end() ? nullptr : *(root + 1);
}

AbstractQuestStage* GetPreviousStageWithObjectives(const Quest& quest, int32_t stageIndex) {
  // Starts just below the given index, or at the last stage if the index is too high: index 9 with
  // three stages starts at 2. Groups have no objectives and are passed over.
  for (int32_t i = std::min(stageIndex, static_cast<int32_t>(quest.Stages.size())) - 1; i >= 0; --i)
    if (quest.Stages[static_cast<size_t>(i)]->GetObjectivesCount() > 0)
      return quest.Stages[static_cast<size_t>(i)].get();
  return nullptr;
}

AbstractQuestStage* GetLastCompletedStageWithObjectives(const Quest& quest) {
  for (size_t i = quest.Stages.size(); i-- > 0;) {
    AbstractQuestStage& stage = *quest.Stages[i];
    if (stage.GetObjectivesCount() > 0 && stage.IsCompleted() && !stage.IsSkipped()) return &stage;
  }
  return nullptr;
}

// Null for a stage directly below the root, so Root itself never counts as a group here. A parent
// index below -1 becomes a huge size_t and fails the range check.
static QuestStageGroup* GetGroup(const Quest& quest, int32_t stageIndex) {
  const AbstractQuestStage* stage = quest.GetStage(stageIndex);
  if (!stage || stage->ParentStageIndex() == -1) return nullptr;
  const auto parent = static_cast<size_t>(stage->ParentStageIndex());
  return parent < quest.Stages.size() ? dynamic_cast<QuestStageGroup*>(quest.Stages[parent].get()) : nullptr;
}

AbstractQuestStage* GetGroupIfFirstStage(const Quest& quest, int32_t stageIndex) {
  QuestStageGroup* group = GetGroup(quest, stageIndex);
  return group && !group->Stages.empty() && group->Stages.front()->Index() == stageIndex ? group : nullptr;
}

AbstractQuestStage* GetGroupIfLastStage(const Quest& quest, int32_t stageIndex) {
  QuestStageGroup* group = GetGroup(quest, stageIndex);
  return group && !group->Stages.empty() && group->Stages.back()->Index() == stageIndex ? group : nullptr;
}

// Works in two passes: the first completes stages in order, the second restarts those still open.
// A stage completed in the first pass is therefore not restarted in the second.
void RefreshQuestProgress(Quest& quest, bool onLogin, bool onEnterSession) {
  const auto forEachChange = [](const AbstractQuestStage& stage, const auto& action) {
    for (const QuestModifierPtr& modifier : stage.Modifiers)
      if (const auto* change = engine::As<ChangeStageProgressModifier>(modifier.get())) action(*change);
  };
  for (const auto& stage : quest.Stages) {
    if (stage->IsCompleted()) continue;
    bool shouldBeCompleted = false;
    forEachChange(*stage, [&](const ChangeStageProgressModifier& change) {
      // One modifier that asks for completion is enough.
      shouldBeCompleted |= change.ShouldBeCompleted(onLogin, onEnterSession);
    });
    // Stops at the first open stage that no modifier completes, so that later stages aren't
    // completed ahead of it. The restart pass has no such stop.
    if (!shouldBeCompleted) break;
    stage->ForceComplete();
  }
  for (const auto& stage : quest.Stages) {
    if (stage->IsCompleted()) continue;
    forEachChange(*stage, [&](const ChangeStageProgressModifier& change) {
      if (change.ShouldBeRestarted(onLogin, onEnterSession)) stage->DropProgress();
    });
  }
}

}  // namespace QuestExtensions

namespace ScriptingEventsUtils {

// Empty entries are skipped. All immediate events go out before the delayed ones are handed over.
static void Publish(const std::vector<StageScriptingEvents::Event>& events,
                    const std::vector<StageScriptingEvents::EventWithDelay>& eventsWithDelay,
                    core::IEventPublisher& eventPublisher) {
  for (const StageScriptingEvents::Event& event : events)
    if (event) eventPublisher.Publish(event);
  for (const auto& [event, delay] : eventsWithDelay)
    if (event) eventPublisher.PublishWithDelay(event, delay);
}

void PublishEventsOnStageActivation(const Quest& quest, int32_t stageIndex, core::IEventPublisher& eventPublisher) {
  // Goes up before publishing, so the outermost group comes first. If stage 2 opens group 1 and
  // group 1 opens group 0, the order is 0, 1, 2.
  if (const AbstractQuestStage* group = QuestExtensions::GetGroupIfFirstStage(quest, stageIndex))
    PublishEventsOnStageActivation(quest, group->Index(), eventPublisher);
  const AbstractQuestStage* stage = quest.GetStage(stageIndex);
  if (const StageScriptingEvents* events = stage ? stage->Data.ScriptingEvents.get() : nullptr)
    Publish(events->EventsOnActivation, events->EventsOnActivationWithDelay, eventPublisher);
}

void PublishEventsOnStageCompletion(const Quest& quest, int32_t stageIndex, core::IEventPublisher& eventPublisher) {
  const AbstractQuestStage* stage = quest.GetStage(stageIndex);
  if (const StageScriptingEvents* events = stage ? stage->Data.ScriptingEvents.get() : nullptr)
    Publish(events->EventsOnCompletion, events->EventsOnCompletionWithDelay, eventPublisher);
  // The mirror image of activation: the stage's own events come first, then those of each group
  // that it closes, from the inside out.
  if (const AbstractQuestStage* group = QuestExtensions::GetGroupIfLastStage(quest, stageIndex))
    PublishEventsOnStageCompletion(quest, group->Index(), eventPublisher);
}

void InitializeObjectivesOnStageActivation(const Quest& quest, int32_t stageIndex) {
  const AbstractQuestStage* stage = quest.GetStage(stageIndex);
  // Does nothing for groups, which have no objectives, or for an unknown index, where the stage is
  // null.
  for (int32_t i = 0; stage && i < stage->GetObjectivesCount(); ++i) stage->GetObjective(i)->Initialize();
}

}  // namespace ScriptingEventsUtils
}  // namespace meta
