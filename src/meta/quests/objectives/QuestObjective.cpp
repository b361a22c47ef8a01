/*
 * Carries an event through an objective: its modifiers give a verdict, the kind supplies the
 * change, and the base stores the limited progress and publishes it. The progress is written only
 * through SetProgressManually, which keeps it between 0 and the target. Saving and loading pass
 * through the compressed state, which holds the progress and the overrides, while the modifiers
 * are handed in separately.
 */
#include "meta/quests/objectives/QuestObjective.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "meta/quests/Quest.h"
#include "meta/quests/messages/AbstractQuestGuideline.h"

namespace meta {

// --- Modifiers

ModifierHandleResult ModifiersHandler::Handle(const QuestModifiers& modifiers,
                                              const ChangeQuestProgressContext& context) {
  ModifierHandleResult result = ModifierHandleResult::Matches;
  // Relies on the order of the enum's values: answers of 0, 2 and 1 give 2, ShouldDropProgress.
  // The loop doesn't stop at a high answer, so modifiers with a state see every event that gets
  // here. Without modifiers the event matches.
  for (const QuestModifierPtr& modifier : modifiers) result = std::max(result, modifier->Handle(context));
  return result;
}

QuestModifiers ModifiersHandler::Clone(const QuestModifiers& modifiers) {
  QuestModifiers clones;
  for (const QuestModifierPtr& modifier : modifiers) clones.push_back(modifier->CloneStaticData());
  return clones;
}

IQuestModifier* ModifiersHandler::Find(const QuestModifiers& modifiers, const engine::TypeInfo& type) {
  // Compares the addresses of the type descriptions, so a modifier of a derived class isn't found
  // by its base.
  const auto found =
      std::ranges::find_if(modifiers, [&](const QuestModifierPtr& modifier) { return &modifier->GetType() == &type; });
  return found == modifiers.end() ? nullptr : found->get();
}

// --- Objectives

void QuestObjective::ReadonlyData::Describe(engine::TypeBuilder<ReadonlyData>& t) {
  t.Field("TargetProgress", &ReadonlyData::TargetProgress);
  t.Field("ChangeProgressTrusted", &ReadonlyData::ChangeProgressTrusted);
  t.Field("LocalizedDescription", &ReadonlyData::LocalizedDescription);
  t.Field("OverrideDescriptionFormat", &ReadonlyData::OverrideDescriptionFormat);
  t.Field("DescriptionFormat", &ReadonlyData::DescriptionFormat);
  t.Field("OverrideNotificationDescriptionFormat", &ReadonlyData::OverrideNotificationDescriptionFormat);
  t.Field("NotificationDescriptionFormat", &ReadonlyData::NotificationDescriptionFormat);
  t.Field("HideInObjectives", &ReadonlyData::HideInObjectives);
  t.Field("HideInNotifications", &ReadonlyData::HideInNotifications);
  t.Field("SpriteAtlasName", &ReadonlyData::SpriteAtlasName);
  t.Field("SpriteName", &ReadonlyData::SpriteName);
  t.Field("SpriteLocalizedDescription", &ReadonlyData::SpriteLocalizedDescription);
  t.Field("HideObjectiveIcons", &ReadonlyData::HideObjectiveIcons);
  t.Field("HideIfNotStartedOrComplete", &ReadonlyData::HideIfNotStartedOrComplete);
  t.Field("AdditionalItemIcons", &ReadonlyData::AdditionalItemIcons);
  t.Field("FingerHints", &ReadonlyData::FingerHints);
  t.Field("Guidelines", &ReadonlyData::Guidelines);
  t.Field("FollowGuidelineRequired", &ReadonlyData::FollowGuidelineRequired);
  t.Field("FollowGuidelineLocalizedMessage", &ReadonlyData::FollowGuidelineLocalizedMessage);
  t.Field("FollowGuidelineMessageConfiguration", &ReadonlyData::FollowGuidelineMessageConfiguration);
}

void QuestObjective::Describe(engine::TypeBuilder<QuestObjective>& t) {
  t.Field("Data", &QuestObjective::Data);
  t.Field("Modifiers", &QuestObjective::Modifiers);
}

bool QuestObjective::TryChangeProgress(const ChangeQuestProgressContext& context) {
  // Completed objectives stop here, before their modifiers, so a later event can't drop their
  // progress. IsCompleted is virtual, and a kind can stay open at its target by returning false.
  if (IsCompleted()) return false;
  const ModifierHandleResult verdict = ModifiersHandler::Handle(Modifiers, context);
  if (verdict == ModifierHandleResult::ShouldDropProgress) {
    // The event that drops the progress isn't counted itself: GetProgressChange isn't called, and
    // control goes on to publishing.
    DropProgress();
  } else if (verdict == ModifierHandleResult::ShouldComplete) {
    return false;  // no modifier can complete an objective
  } else {
    const std::optional<int64_t> change =
        verdict == ModifierHandleResult::Matches ? GetProgressChange(context) : std::nullopt;
    // Nothing differs from 0 here. Nothing leads to UpdateWithoutProgress, also when a modifier
    // didn't match, while a change of 0 ends at the next return without that call.
    if (!change) {
      UpdateWithoutProgress(context);
      return false;
    }
    // On overflow takes the change alone, which is beyond any target, too.
    int64_t changed;
    if (__builtin_add_overflow(_progress, *change, &changed)) changed = *change;
    if (!SetProgressManually(changed)) return false;
  }
  // Runs after the progress was stored, so listeners get the limited value and not the raw change.
  if (context.EventPublisher) {
    QuestObjectiveProgressChangedEventArgs eventArgs;
    eventArgs.AccountId = context.AccountId;
    // Without a stage the quest id and the stage index keep their defaults.
    if (_stage) {
      eventArgs.QuestId = _stage->QuestId();
      eventArgs.StageIndex = _stage->Index();
    }
    eventArgs.ObjectiveIndex = _index;
    eventArgs.ObjectiveProgress = _progress;
    context.EventPublisher->Publish(std::move(eventArgs));
  }
  return true;
}

bool QuestObjective::SetProgressManually(int64_t newValue) {
  const int64_t old = _progress;
  // With a target of 5, 9 becomes 5 and -2 becomes 0. The lower limit is applied last, so even a
  // negative target gives 0, where std::clamp would be undefined.
  _progress = std::max<int64_t>(0, std::min(newValue, TargetProgress()));
  return _progress != old;
}

QuestObjectiveStateCompressed QuestObjective::GetCompressed() const {
  QuestObjectiveStateCompressed state{_progress, {}};
  // Overrides are saved only when set, so after loading the others still follow the design data.
  if (OverriddenTargetProgress) state.SetAdditional(kTargetProgressKey, *OverriddenTargetProgress);
  if (OverriddenTargetId) state.SetAdditional(kTargetIdKey, OverriddenTargetId->ToString());
  return state;
}

void QuestObjective::InitializeFrom(int32_t objectiveIndex, QuestModifiers modifiers,
                                    const QuestObjectiveStateCompressed& state) {
  _index = objectiveIndex;
  Modifiers = std::move(modifiers);
  // Has to precede SetProgressManually, which limits the progress by the current target. With a
  // design target of 1 and a saved override of 10, a saved progress of 8 would otherwise be cut to
  // 1.
  if (const engine::AnyValue* target = state.GetAdditional(kTargetProgressKey))
    OverriddenTargetProgress = target->AsInt64();
  // A saved value that isn't text is skipped and leaves the override as it was.
  if (const engine::AnyValue* target = state.GetAdditional(kTargetIdKey))
    if (const std::string* text = target->AsText()) OverriddenTargetId = core::UniqueId::Parse(*text);
  SetProgressManually(state.Progress);
}

void QuestObjectiveProgressChangedEventArgs::Describe(engine::TypeBuilder<QuestObjectiveProgressChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace meta
