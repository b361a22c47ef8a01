/*
 * Copies the settings of a slot into the quest slot and formats its ids for the log.
 */
#include "meta/quests/QuestSlot.h"

#include "engine/log/LogArg.h"
#include "meta/quests/DynamicQuestsSettingsData.h"

namespace meta {

void QuestSlot::ApplySettings(const QuestSlotSettingsData& slotSettingsData) {
  SlotId = slotSettingsData.SlotId;
  QuestSlotTypeIds = slotSettingsData.QuestSlotTypeIds;
  SlotTypeHistoryCapacity = slotSettingsData.SlotTypeHistoryCapacity;
  DurationInSeconds = slotSettingsData.DurationInSeconds;
  IsRelativeTime = slotSettingsData.IsRelativeTime;
  Priority = slotSettingsData.Priority;
  // A capacity below 1 switches the history off and discards it. Otherwise an existing history is
  // kept as it is, so applying settings again does not lose it.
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

}  // namespace meta
