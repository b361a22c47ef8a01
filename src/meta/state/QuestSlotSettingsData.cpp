/*
 * Registers the settings of a slot for dynamic quests. The names are the keys of the design data,
 * so renaming one here means renaming it in the data too, or its values are no longer found.
 */
#include "meta/state/QuestSlotSettingsData.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void QuestSlotSettingsData::Describe(engine::TypeBuilder<QuestSlotSettingsData>& t) {
  t.Field("SlotId", &QuestSlotSettingsData::SlotId);
  t.Field("QuestSlotTypeIds", &QuestSlotSettingsData::QuestSlotTypeIds);
  t.Field("SlotTypeHistoryCapacity", &QuestSlotSettingsData::SlotTypeHistoryCapacity);
  t.Field("DurationInSeconds", &QuestSlotSettingsData::DurationInSeconds);
  t.Field("Priority", &QuestSlotSettingsData::Priority);
  t.Field("IsRelativeTime", &QuestSlotSettingsData::IsRelativeTime);
  t.Field("UnlockRequirements", &QuestSlotSettingsData::UnlockRequirements);
}

}  // namespace meta
