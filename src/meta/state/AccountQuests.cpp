/*
 * Describes the compact quest records by name and numeric key, and gives access to the additional
 * values of an objective. Quests nest as AccountQuests, quest state, stage and objective, so the
 * objective's progress lies at the innermost level.
 */
#include "meta/state/AccountQuests.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void QuestObjectiveStateCompressed::Describe(engine::TypeBuilder<QuestObjectiveStateCompressed>& t) {
  t.Field("Progress", &QuestObjectiveStateCompressed::Progress).Key(0);
  t.Field("AdditionalData", &QuestObjectiveStateCompressed::AdditionalData).Key(1);
}

// Null has three causes that callers can't tell apart: there is no map, the key isn't in it, or
// the stored value is itself null.
const engine::AnyValue* QuestObjectiveStateCompressed::GetAdditional(int32_t key) const {
  const engine::AnyValue* value = AdditionalData ? AdditionalData->Find(key) : nullptr;
  return value && !value->IsNull() ? value : nullptr;
}

void QuestObjectiveStateCompressed::SetAdditional(int32_t key, engine::AnyValue value) {
  // The map is only created by the first write, so objectives without additional values keep an
  // empty optional. A later write to the same key replaces the value.
  if (!AdditionalData) AdditionalData.emplace();
  (*AdditionalData)[key] = std::move(value);
}

void QuestStageCompressed::Describe(engine::TypeBuilder<QuestStageCompressed>& t) {
  t.Field("Objectives", &QuestStageCompressed::Objectives).Key(0);
  t.Field("IsCompleted", &QuestStageCompressed::IsCompleted).Key(1);
}

void QuestStateCompressed::Describe(engine::TypeBuilder<QuestStateCompressed>& t) {
  t.Field("Id", &QuestStateCompressed::Id).Key(0);
  t.Field("DataId", &QuestStateCompressed::DataId).Key(1);
  t.Field("Stages", &QuestStateCompressed::Stages).Key(2);
  t.Field("OverrideRewards", &QuestStateCompressed::OverrideRewards).Key(3);
}

void ReadyToGiveRewardQuestInfo::Describe(engine::TypeBuilder<ReadyToGiveRewardQuestInfo>& t) {
  t.Field("QuestId", &ReadyToGiveRewardQuestInfo::QuestId).Key(0);
  t.Field("QuestDataId", &ReadyToGiveRewardQuestInfo::QuestDataId).Key(1);
  t.Field("CompletionType", &ReadyToGiveRewardQuestInfo::CompletionType).Key(2);
  t.Field("CompressedState", &ReadyToGiveRewardQuestInfo::CompressedState).Key(3);
}

// DynamicQuestSlots and DynamicQuestsConfigurationData aren't registered, so code that goes by
// this description doesn't see them.
void AccountQuests::Describe(engine::TypeBuilder<AccountQuests>& t) {
  t.Field("AvailableQuestsDataId", &AccountQuests::AvailableQuestsDataId).Key(0);
  t.Field("SpoilerQuestDataId", &AccountQuests::SpoilerQuestDataId).Key(1);
  t.Field("ActiveQuests", &AccountQuests::ActiveQuests).Key(2);
  t.Field("ReadyToGiveRewardQuests", &AccountQuests::ReadyToGiveRewardQuests).Key(3);
  t.Field("CompletedQuests", &AccountQuests::CompletedQuests).Key(4);
  t.Field("ClosestForcedRenewTime", &AccountQuests::ClosestForcedRenewTime).Key(5);
}

}  // namespace meta
