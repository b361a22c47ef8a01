/*
 * Moves quest events through a tree of stages and works out which stages are complete. QuestStage
 * is a leaf with objectives, QuestStageGroup passes calls down to its child stages, and
 * QuestStageRoot is the group over the whole quest. An event enters at the root's
 * TryChangeProgress, meets the modifiers of each level in ApplyModifiers and ends in the
 * objectives; the returned bool carries back whether something changed. Completion is computed
 * from the objectives on each call. Groups hold raw pointers, so the quest's stages must outlive
 * them.
 */
#include <algorithm>

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/quests/Quest.h"
#include "meta/quests/QuestModifiers.h"

namespace meta {

static const engine::Logger kLog = engine::Logger::Get("QuestStage");

using CompletionType = QuestCompletionType;

// True unless a completion event, immediate or delayed, is itself a hint box. Type descriptors are
// compared by address, so only the exact type ShowQuestHintBoxEventArgs counts, and null events
// are passed over.
bool AbstractQuestStage::NeedShowNextStageNotificationAutomaticallyForTutorial() const {
  if (!Data.ScriptingEvents) return true;
  const auto isHintBox = [](const StageScriptingEvents::Event& event) {
    return event && &event->GetType() == &ShowQuestHintBoxEventArgs::StaticType();
  };
  return std::ranges::none_of(Data.ScriptingEvents->EventsOnCompletion, isHintBox) &&
         std::ranges::none_of(Data.ScriptingEvents->EventsOnCompletionWithDelay, isHintBox,
                              &StageScriptingEvents::EventWithDelay::ScriptingGameEventArgs);
}

// An empty result means that the event may go on to the objectives or child stages. A value ends
// the handling, and callers return it as it is: false when the modifiers don't match, true when
// progress was dropped or completed here.
std::optional<bool> AbstractQuestStage::ApplyModifiers(const ChangeQuestProgressContext& context) {
  switch (ModifiersHandler::Handle(Modifiers, context)) {
    case ModifierHandleResult::Matches:
      return std::nullopt;
    case ModifierHandleResult::NotMatches:
      UpdateWithoutProgress(context);
      return false;
    case ModifierHandleResult::ShouldDropProgress:
      DropProgress();
      return true;
    case ModifierHandleResult::ShouldComplete:
      ForceComplete();
      return true;
  }
  return std::nullopt;
}

// --- QuestStage

QuestStage::QuestStage(const core::UniqueId& questId, const core::UniqueId& questDataId, int32_t stageIndex,
                       const QuestStageData& data, QuestModifiers modifiers,
                       std::vector<std::shared_ptr<QuestObjective>> objectives)
    : AbstractQuestStage(questId, questDataId, stageIndex, data, std::move(modifiers)),
      Objectives(std::move(objectives)) {
  // The parameter has been moved from, so the loop must use the member. Objectives receive the
  // address of this stage, which therefore has to stay the same while they use it.
  for (const auto& objective : Objectives) objective->SetStage(this);
}

static bool IsDoneOrOptional(const std::shared_ptr<QuestObjective>& objective) {
  return objective->IsCompleted() || objective->HasModifier<ObjectiveIsOptionalModifier>();
}

// One completed objective with ForceCompleteStageOnObjectiveCompleted is enough. If it is done
// while a required one is still open, this returns true and GetCompletionType gives Partially. A
// stage without objectives counts as completed.
bool QuestStage::IsCompleted() const {
  return std::ranges::all_of(Objectives, IsDoneOrOptional) ||
         std::ranges::any_of(Objectives, [](const auto& objective) {
           return objective->IsCompleted() && objective->template HasModifier<ForceCompleteStageOnObjectiveCompleted>();
         });
}

CompletionType QuestStage::GetCompletionType() const {
  if (std::ranges::all_of(Objectives, IsDoneOrOptional)) return CompletionType::Fully;
  const bool isEnough = std::ranges::any_of(Objectives, [](const auto& objective) {
    return IsDoneOrOptional(objective) && objective->template HasModifier<ForceCompleteStageOnObjectiveCompleted>();
  });
  return isEnough ? CompletionType::Partially : CompletionType::None;
}

bool QuestStage::IsJustStarted() const {
  return std::ranges::all_of(Objectives, [](const auto& objective) { return objective->Progress() == 0; });
}

bool QuestStage::IsStageTrusted() const {
  return std::ranges::any_of(Objectives, [](const auto& objective) { return objective->IsTrusted(); });
}

bool QuestStage::HasOverrides() const {
  return std::ranges::any_of(Objectives, [](const auto& objective) { return objective->HasOverrides(); });
}

QuestObjective* QuestStage::GetObjective(int32_t objectiveIndex) const {
  // The check must come before the cast, which would turn a negative index into a huge one. With 3
  // objectives, 0 to 2 are valid; others are logged and give null.
  if (objectiveIndex >= 0 && objectiveIndex < GetObjectivesCount())
    return Objectives[static_cast<size_t>(objectiveIndex)].get();
  kLog.Error(
      "Objective index is out of bounds of current stage (stageIndex={StageIndex};objectiveIndex={ObjectiveIndex};"
      "objectivesCount={ObjectivesCount};questId={QuestId};questDataId={QuestDataId})",
      Index(), objectiveIndex, GetObjectivesCount(), QuestId(), QuestDataId());
  return nullptr;
}

QuestObjective* QuestStage::GetFirstActiveObjective() const {
  // A completed stage can still have open objectives, such as optional ones, and these must not be
  // returned as active. In a stage that is not completed, an open optional objective can be the
  // result.
  if (IsCompleted()) return nullptr;
  const auto active = std::ranges::find_if(Objectives, [](const auto& objective) { return !objective->IsCompleted(); });
  return active == Objectives.end() ? nullptr : active->get();
}

bool QuestStage::TryChangeProgress(const ChangeQuestProgressContext& context) {
  if (IsCompleted()) return false;
  if (const std::optional<bool> verdict = ApplyModifiers(context)) return *verdict;
  bool hasChanged = false;
  // The |= operator doesn't short-circuit, so objectives after the first changed one get the event
  // too. Using || here would starve them.
  for (const auto& objective : Objectives) hasChanged |= objective->TryChangeProgress(context);
  return hasChanged;
}

void QuestStage::UpdateWithoutProgress(const ChangeQuestProgressContext& context) {
  for (const auto& objective : Objectives) objective->UpdateWithoutProgress(context);
}

void QuestStage::HandleModifiers(const ChangeQuestProgressContext& context) {
  if (IsCompleted()) return;
  // The result is ignored, so unlike ApplyModifiers this path doesn't drop or complete the stage
  // in response.
  ModifiersHandler::Handle(Modifiers, context);
  for (const auto& objective : Objectives)
    if (!objective->IsCompleted()) ModifiersHandler::Handle(objective->Modifiers, context);
}

void QuestStage::ForceComplete() {
  for (const auto& objective : Objectives) objective->Complete();
}

void QuestStage::DropProgress() {
  for (const auto& objective : Objectives) objective->DropProgress();
  AbstractQuestStage::DropProgress();
}

// --- QuestStageGroup

bool QuestStageGroup::NeedShowNextStageNotificationAutomaticallyForTutorial() const {
  return AbstractQuestStage::NeedShowNextStageNotificationAutomaticallyForTutorial() ||
         std::ranges::any_of(Stages, &AbstractQuestStage::NeedShowNextStageNotificationAutomaticallyForTutorial);
}

// Gives Stages.size() when each stage is completed. An open stage that can be skipped is found
// too, so the result can be a valid position although the group's IsCompleted is true.
size_t QuestStageGroup::FindFirstNotCompleted() const {
  return static_cast<size_t>(std::ranges::find_if_not(Stages, &AbstractQuestStage::IsCompleted) - Stages.begin());
}

int32_t QuestStageGroup::GetActiveStageIndex() const {
  const size_t active = FindFirstNotCompleted();
  return active == Stages.size() ? -1 : Stages[active]->GetActiveStageIndex();
}

// At least one stage must be really completed; the others may be open if they can be skipped. An
// open skippable stage next to a completed one gives true, while a group with nothing but open
// skippable stages, or with no stages, gives false.
bool QuestStageGroup::IsCompleted() const {
  return std::ranges::any_of(Stages, &AbstractQuestStage::IsCompleted) &&
         std::ranges::all_of(Stages, [](const auto* stage) { return stage->IsCompleted() || stage->CanBeSkipped(); });
}

CompletionType QuestStageGroup::GetCompletionType() const {
  CompletionType type = CompletionType::Fully;
  for (const AbstractQuestStage* stage : Stages) {
    const CompletionType stageType = stage->GetCompletionType();
    // An open stage that can be skipped doesn't lower the result, but one that can't ends the
    // search with None. Stages with Fully and Partially together give Partially.
    if (stageType == CompletionType::None && !stage->CanBeSkipped()) return CompletionType::None;
    if (stageType == CompletionType::Partially) type = CompletionType::Partially;
  }
  return type;
}

bool QuestStageGroup::IsJustStarted() const {
  return !Stages.empty() && Stages.front()->IsJustStarted();
}

bool QuestStageGroup::IsStageTrusted() const {
  return std::ranges::any_of(Stages, &AbstractQuestStage::IsStageTrusted);
}

bool QuestStageGroup::HasOverrides() const {
  return std::ranges::any_of(Stages, &AbstractQuestStage::HasOverrides);
}

QuestObjective* QuestStageGroup::GetFirstActiveObjective() const {
  for (const AbstractQuestStage* stage : Stages)
    if (QuestObjective* objective = stage->GetFirstActiveObjective()) return objective;
  return nullptr;
}

// Offers the event to the stage at `child` and, if nothing changed and that stage can be skipped,
// to the next one. Stages are skipped only on the way back from a success: if 0 and 1 can be
// skipped and only 2 reacts, 1 is skipped first, then 0. If none reacts, nothing is skipped.
// `child` must be below Stages.size().
bool QuestStageGroup::TryChangeProgressFrom(size_t child, const ChangeQuestProgressContext& context) {
  if (Stages[child]->TryChangeProgress(context)) return true;
  if (!Stages[child]->CanBeSkipped() || child + 1 == Stages.size() || !TryChangeProgressFrom(child + 1, context))
    return false;
  Stages[child]->SkipProgress();
  return true;
}

bool QuestStageGroup::TryChangeProgress(const ChangeQuestProgressContext& context) {
  if (const std::optional<bool> verdict = ApplyModifiers(context)) return *verdict;
  if (Data.ExecutionOrder == QuestStageData::ExecutionOrderType::Sequential) {
    const size_t first = FindFirstNotCompleted();
    return first < Stages.size() && TryChangeProgressFrom(first, context);
  }
  bool hasChanged = false;
  for (AbstractQuestStage* stage : Stages)
    if (!stage->IsCompleted()) hasChanged |= stage->TryChangeProgress(context);
  // Once the group is completed, the stages still open are ones that can be skipped, so
  // ForceComplete calls SkipProgress on them and leaves none open.
  if (hasChanged && IsCompleted()) ForceComplete();
  return hasChanged;
}

void QuestStageGroup::UpdateWithoutProgress(const ChangeQuestProgressContext& context) {
  for (AbstractQuestStage* stage : Stages) stage->UpdateWithoutProgress(context);
}

void QuestStageGroup::HandleModifiers(const ChangeQuestProgressContext& context) {
  if (!IsCompleted()) ModifiersHandler::Handle(Modifiers, context);
  for (AbstractQuestStage* stage : Stages) stage->HandleModifiers(context);
}

void QuestStageGroup::ForceComplete() {
  for (AbstractQuestStage* stage : Stages) {
    if (stage->IsCompleted()) continue;
    if (stage->CanBeSkipped()) {
      stage->SkipProgress();
    } else {
      stage->ForceComplete();
    }
  }
}

void QuestStageGroup::DropProgress() {
  for (AbstractQuestStage* stage : Stages) stage->DropProgress();
  AbstractQuestStage::DropProgress();
}

// --- QuestStageRoot

static const QuestStageData& RootData() {
  // The root has no entry in the quest's data, so all roots share this one. It is built on the
  // first call and lives until the program ends.
  static const QuestStageData data{.ParentStageIndex = -1};
  return data;
}

QuestStageRoot::QuestStageRoot(Quest& quest)
    : QuestStageGroup(quest.Id, quest.DataId(), -1, RootData(), ModifiersHandler::Clone(quest.Data->Modifiers)),
      _quest(quest) {
  // Only top-level stages become direct children; deeper ones are reached through their groups.
  // With parents {-1, 0, 0, -1}, Stages receives stages 0 and 3. The quest's stages must exist
  // before its root is built.
  for (const auto& stage : quest.Stages)
    if (stage->ParentStageIndex() == -1) Stages.push_back(stage.get());
}

bool QuestStageRoot::TryChangeProgress(const ChangeQuestProgressContext& context) {
  const AbstractQuestStage* current = _quest.GetCurrentProgress().GetCurrentStageIfNotCompleted();
  const AbstractQuestStage* top = current ? QuestExtensions::GetRootStage(_quest, current->Index()) : nullptr;
  // A position in Stages differs from a stage index: in a root that holds stages 0 and 3, stage 3
  // is at position 1. Without a current stage, `top` is null and the event is refused.
  const auto topStage = std::ranges::find(Stages, top);
  if (!top || topStage == Stages.end()) return false;

  // This runs before ApplyModifiers because that call can return early, and the modifiers of the
  // lower stages would then miss the event.
  if (context.HandleModifiersThroughAllStages) HandleModifiers(context);
  if (const std::optional<bool> verdict = ApplyModifiers(context)) return *verdict;
  if (!context.PassEventThroughAllStages)
    return TryChangeProgressFrom(static_cast<size_t>(topStage - Stages.begin()), context);
  bool hasChanged = false;
  for (size_t i = 0; i < Stages.size(); ++i) hasChanged |= TryChangeProgressFrom(i, context);
  return hasChanged;
}

}  // namespace meta
