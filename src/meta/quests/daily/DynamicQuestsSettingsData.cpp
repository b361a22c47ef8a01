/*
 * Names the fields of the dynamic quest settings for the type builder and finds the settings of a
 * single slot by its ID.
 */
#include "meta/quests/daily/DynamicQuestsSettingsData.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "meta/payments/Prices.h"

namespace meta {

void DynamicQuestRefreshSettings::Describe(engine::TypeBuilder<DynamicQuestRefreshSettings>& t) {
  t.Field("Filter", &DynamicQuestRefreshSettings::Filter);
  t.Field("Prices", &DynamicQuestRefreshSettings::Prices);
}

void DynamicQuestsSettingsData::Describe(engine::TypeBuilder<DynamicQuestsSettingsData>& t) {
  t.Field("SlotsList", &DynamicQuestsSettingsData::SlotsList);
  t.Field("RatingMaxValue", &DynamicQuestsSettingsData::RatingMaxValue);
  t.Field("RatingIncreaseStep", &DynamicQuestsSettingsData::RatingIncreaseStep);
  t.Field("RatingCupCapacity", &DynamicQuestsSettingsData::RatingCupCapacity);
  t.Field("AbsoluteRefreshTime", &DynamicQuestsSettingsData::AbsoluteRefreshTime);
  t.Field("RefreshSettings", &DynamicQuestsSettingsData::RefreshSettings);
}

// Searches the list in order, so the first entry wins if an ID occurs twice. The result points
// into the SlotsList of the loaded data: it is valid only as long as that list is neither replaced
// nor resized.
const QuestSlotSettingsData* DynamicQuestsSettingsDataRepository::TryGetQuestSlotSettings(
    const core::UniqueId& slotId) const {
  const std::vector<QuestSlotSettingsData>& slots = GetData().SlotsList;
  const auto slot = std::ranges::find(slots, slotId, &QuestSlotSettingsData::SlotId);
  return slot == slots.end() ? nullptr : &*slot;
}

}  // namespace meta
