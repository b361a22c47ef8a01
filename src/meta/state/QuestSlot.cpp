/*
 * Brings a quest slot in line with its settings, describes it for the log, and registers the saved
 * state of the dynamic quests by field name.
 */
#include "meta/state/QuestSlot.h"

#include "engine/log/LogArg.h"
#include "engine/types/TypeBuilder.h"
#include "meta/state/QuestSlotSettingsData.h"

namespace meta {

// Overwrites only what comes from the settings. The current quest and NextRenewTime stay, so a
// slot in use keeps its quest until the period that has begun is over.
void QuestSlot::ApplySettings(const QuestSlotSettingsData& slotSettingsData) {
  SlotId = slotSettingsData.SlotId;
  QuestSlotTypeIds = slotSettingsData.QuestSlotTypeIds;
  SlotTypeHistoryCapacity = slotSettingsData.SlotTypeHistoryCapacity;
  DurationInSeconds = slotSettingsData.DurationInSeconds;
  IsRelativeTime = slotSettingsData.IsRelativeTime;
  Priority = slotSettingsData.Priority;
  // Afterwards a history exists exactly if the capacity is at least 1. One that exists already is
  // kept with its entries: with five types in it and a new capacity of 2, all five are still there
  // when this method returns.
  if (SlotTypeHistoryCapacity < 1) {
    SlotTypeHistory.reset();
  } else if (!SlotTypeHistory) {
    SlotTypeHistory.emplace();
  }
}

std::string QuestSlot::ToLogText() const {
  return engine::Format("SlotId={0}; QuestSlotTypeId={1}; CurrentQuestTypeId={2}; CurrentQuestDataId={3}", SlotId,
                        QuestSlotTypeId, CurrentQuestTypeId, CurrentQuestDataId);
}

void QuestSlot::Describe(engine::TypeBuilder<QuestSlot>& t) {
  t.Field("SlotId", &QuestSlot::SlotId);
  t.Field("CurrentQuestTypeId", &QuestSlot::CurrentQuestTypeId);
  t.Field("CurrentQuestDataId", &QuestSlot::CurrentQuestDataId);
  // The one type chosen for the current quest. The next field, whose name differs by one letter,
  // is the list of possible types.
  t.Field("QuestSlotTypeId", &QuestSlot::QuestSlotTypeId);
  t.Field("QuestSlotTypeIds", &QuestSlot::QuestSlotTypeIds);
  t.Field("SlotTypeHistory", &QuestSlot::SlotTypeHistory);
  t.Field("SlotTypeHistoryCapacity", &QuestSlot::SlotTypeHistoryCapacity);
  t.Field("NextRenewTime", &QuestSlot::NextRenewTime);
  t.Field("IsRelativeTime", &QuestSlot::IsRelativeTime);
  t.Field("DurationInSeconds", &QuestSlot::DurationInSeconds);
  t.Field("CurrentQuestId", &QuestSlot::CurrentQuestId);
  t.Field("Priority", &QuestSlot::Priority);
}

void QuestHistoryData::Describe(engine::TypeBuilder<QuestHistoryData>& t) {
  t.Field("QuestDataId", &QuestHistoryData::QuestDataId);
  t.Field("CompletionsCount", &QuestHistoryData::CompletionsCount);
}

void DynamicQuestsConfigurationData::Describe(engine::TypeBuilder<DynamicQuestsConfigurationData>& t) {
  t.Field("RatingByQuestDataId", &DynamicQuestsConfigurationData::RatingByQuestDataId);
  t.Field("QuestHistory", &DynamicQuestsConfigurationData::QuestHistory);
}

}  // namespace meta
