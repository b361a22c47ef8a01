#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/model/IItemsFilter.h"

namespace meta {

// A slot for dynamic quests. Every account that meets the requirements has the slot.
struct QuestSlotSettingsData {
  ENGINE_RECORD(QuestSlotSettingsData)
  core::UniqueId SlotId = core::UniqueId::New();  // set it in the data, else each start makes new slots
  std::vector<int32_t> QuestSlotTypeIds;          // empty: the slot gets no quests
  int32_t SlotTypeHistoryCapacity = 0;            // how many recent types a paid refresh avoids
  int64_t DurationInSeconds = 0;
  int32_t Priority = 0;         // higher ones come first
  bool IsRelativeTime = false;  // true: the period begins with the quest; false: it ends at a fixed time of day
  items::ItemsFilterPtr UnlockRequirements;
};

}  // namespace meta
