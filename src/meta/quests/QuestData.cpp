/*
 * Binds the design data of quests to field names through the engine's type builder, and answers
 * queries on the loaded data. Nested records, such as stages and their scripting events, have
 * Describe functions of their own, so QuestData only names the members that hold them. Rewards and
 * objectives are looked up without changing the data. The repository finds rows by id and keeps a
 * second copy of them, sorted when it is first asked for.
 */
#include "meta/quests/QuestData.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/data/RewardData.h"
#include "items/mailbox/MailboxUtils.h"
#include "meta/quests/availability/QuestAvailabilityConditions.h"
#include "meta/quests/objectives/QuestObjective.h"

namespace meta {

void Describe(engine::TypeBuilder<QuestStageData::ExecutionOrderType>& t) {
  using Order = QuestStageData::ExecutionOrderType;
  t.Value("Sequential", Order::Sequential).Value("Parallel_BrokenDontUseIt", Order::Parallel_BrokenDontUseIt);
}

void StageScriptingEvents::Describe(engine::TypeBuilder<StageScriptingEvents>& t) {
  t.Field("EventsOnActivation", &StageScriptingEvents::EventsOnActivation);
  t.Field("EventsOnCompletion", &StageScriptingEvents::EventsOnCompletion);
  t.Field("EventsOnActivationWithDelay", &StageScriptingEvents::EventsOnActivationWithDelay);
  t.Field("EventsOnCompletionWithDelay", &StageScriptingEvents::EventsOnCompletionWithDelay);
}

void StageScriptingEvents::EventWithDelay::Describe(engine::TypeBuilder<EventWithDelay>& t) {
  t.Field("ScriptingGameEventArgs", &EventWithDelay::ScriptingGameEventArgs);
  t.Field("Delay", &EventWithDelay::Delay);
}

void QuestStageData::Describe(engine::TypeBuilder<QuestStageData>& t) {
  t.TypeId("QuestStageData");
  // A new stage starts with 0 here, which names stage 0 as its parent, so a top stage has to hold
  // an explicit -1.
  t.Field("ParentStageIndex", &QuestStageData::ParentStageIndex);
  t.Field("HideBeforePreviousCompleted", &QuestStageData::HideBeforePreviousCompleted);
  t.Field("HideInBattleSession", &QuestStageData::HideInBattleSession);
  t.Field("CanBeSkipped", &QuestStageData::CanBeSkipped);
  t.Field("UseTutorialOptions", &QuestStageData::UseTutorialOptions);
  t.Field("OverrideNotificationTimeForTutorial", &QuestStageData::OverrideNotificationTimeForTutorial);
  t.Field("ExecutionOrder", &QuestStageData::ExecutionOrder);
  t.Field("StageLocalizedDescription", &QuestStageData::StageLocalizedDescription);
  t.Field("Objectives", &QuestStageData::Objectives);
  t.Field("Modifiers", &QuestStageData::Modifiers);
  t.Field("ScriptingEvents", &QuestStageData::ScriptingEvents);
}

void QuestBehaviorScriptSettings::Describe(engine::TypeBuilder<QuestBehaviorScriptSettings>& t) {
  t.Base<core::BehaviorScriptSettings>();
  t.Field("Modifiers", &QuestBehaviorScriptSettings::Modifiers);
}

void QuestDisplayInfo::Describe(engine::TypeBuilder<QuestDisplayInfo>& t) {
  t.Field("DisplayPriority", &QuestDisplayInfo::DisplayPriority);
  t.Field("HideInOrdersList", &QuestDisplayInfo::HideInOrdersList);
  t.Field("AboveCompletedQuests", &QuestDisplayInfo::AboveCompletedQuests);
  t.Field("MissionType", &QuestDisplayInfo::MissionType);
}

void QuestAvailabilityInfo::Describe(engine::TypeBuilder<QuestAvailabilityInfo>& t) {
  t.Field("IsShadowQuest", &QuestAvailabilityInfo::IsShadowQuest);
  t.Field("IsTutorialQuest", &QuestAvailabilityInfo::IsTutorialQuest);
  t.Field("AcceptAutomatically", &QuestAvailabilityInfo::AcceptAutomatically);
  t.Field("CanBeShownInSpoilers", &QuestAvailabilityInfo::CanBeShownInSpoilers);
  t.Field("SpoilersPriority", &QuestAvailabilityInfo::SpoilersPriority);
  t.Field("AvailabilityCondition", &QuestAvailabilityInfo::AvailabilityCondition);
  t.Field("UnlockRequirement", &QuestAvailabilityInfo::UnlockRequirement);
}

void QuestData::Describe(engine::TypeBuilder<QuestData>& t) {
  t.Field("Id", &QuestData::Id);
  t.Field("Alias", &QuestData::Alias);
  t.Field("LocalizedName", &QuestData::LocalizedName);
  t.Field("LocalizedDescription", &QuestData::LocalizedDescription);
  t.Field("DisplayInfo", &QuestData::DisplayInfo);
  t.Field("AvailabilityInfo", &QuestData::AvailabilityInfo);
  // Saved progress is matched to stages by position. CreateQuestFrom notices a changed number of
  // stages but not a changed order, so keep the order while accounts have the quest active.
  t.Field("Stages", &QuestData::Stages);
  t.Field("Modifiers", &QuestData::Modifiers);
  t.Field("Rewards", &QuestData::Rewards);
  t.Field("Scripts", &QuestData::Scripts);
  t.Field("LetterSender", &QuestData::LetterSender);
  t.Field("LetterMessage", &QuestData::LetterMessage);
  t.Field("LetterExpiresOverride", &QuestData::LetterExpiresOverride);
  t.Field("LetterRewardsExpires", &QuestData::LetterRewardsExpires);
  t.Field("LetterIgnoresPartialWipe", &QuestData::LetterIgnoresPartialWipe);
  t.Field("CompletionTypeToReward", &QuestData::CompletionTypeToReward);
}

std::optional<QuestData::Reward> QuestData::GetReward(QuestCompletionType completionType) const {
  // A table that is set is the only source: a completion type it lacks gives no reward, even if
  // Rewards is filled.
  if (CompletionTypeToReward) {
    const Reward* reward = CompletionTypeToReward->Find(completionType);
    return reward ? std::optional(*reward) : std::nullopt;
  }
  // Without a table only full completion pays, and an empty list counts as no reward, so callers
  // never get a letter without rewards from here.
  if (completionType != QuestCompletionType::Fully || Rewards.empty()) return std::nullopt;
  const int32_t defaultExpiration = static_cast<int32_t>(items::MailboxUtils::kDefaultLetterExpiration.Seconds());
  // The default expiry replaces only an unset override: an override of 0 stays 0.
  // LetterRewardsExpires gets no default and is passed on even when unset.
  return Reward{Rewards,
                {.From = LetterSender,
                 .Message = LetterMessage,
                 .ExpiresAfterSending = LetterExpiresOverride.value_or(defaultExpiration),
                 .RewardsExpiresAfterSending = LetterRewardsExpires,
                 .IgnoresPartialWipe = LetterIgnoresPartialWipe}};
}

const QuestObjective* QuestData::GetObjective(int32_t stageIndex, int32_t objectiveIndex) const {
  // A negative index becomes a huge unsigned number, -1 the largest size_t, so the upper bound
  // check below rejects it too.
  const auto stage = static_cast<size_t>(stageIndex), objective = static_cast<size_t>(objectiveIndex);
  if (stage >= Stages.size() || objective >= Stages[stage].Objectives.size()) return nullptr;
  return Stages[stage].Objectives[objective].get();
}

QuestDataPtr QuestData::CreateEmpty(const core::UniqueId& id) {
  auto data = std::make_shared<QuestData>();
  data->Id = id;
  // Keeps LetterSender from being null, as it is in default data. There are no stages or rewards,
  // so GetReward gives nothing for every completion type and GetObjective null for every index.
  data->LetterSender = std::make_shared<items::StringRewardText>();
  return data;
}

const QuestDataRepository::Rows& QuestDataRepository::GetAllDataInPriorityOrder() const {
  const Rows& rows = GetAllData();
  // The address of the rows tells whether the sorted copy was made from them. It starts as null,
  // so the first call always sorts.
  if (_sorted != &rows) {
    _dataInPriorityOrder = rows;
    // Equal priorities keep the order they have in the rows: 1, 5, 5 becomes 5, 5, 1, with the two
    // fives in their former order.
    std::ranges::stable_sort(_dataInPriorityOrder, std::ranges::greater(),
                             [](const QuestDataPtr& data) { return data->DisplayInfo.DisplayPriority; });
    // Set last, so that a copy or sort that throws is done again on the next call.
    _sorted = &rows;
  }
  return _dataInPriorityOrder;
}

QuestDataPtr QuestDataRepository::FindData(const core::UniqueId& dataId) const {
  const Rows found = GetDataByIds({{dataId}});
  return found.empty() ? nullptr : found.front();
}

}  // namespace meta
