#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "engine/types/TypeInfo.h"

// What the meta side remembers of an account's dynamic quests. It is stored with the account, but never sent.
namespace meta {

struct QuestSlotSettingsData;

// Holds one dynamic quest at a time, until its period is over.
struct QuestSlot {
  ENGINE_RECORD(QuestSlot)
  static constexpr int32_t kInvalidQuestTypeId = -1;

  core::UniqueId SlotId;           // as in its settings
  int32_t CurrentQuestTypeId = 0;  // invalid when there was none to be drawn
  core::UniqueId CurrentQuestDataId;
  int32_t QuestSlotTypeId = 0;                          // of the current quest
  std::vector<int32_t> QuestSlotTypeIds;                // those that it can be of
  std::optional<std::vector<int32_t>> SlotTypeHistory;  // recent ones, which a paid refresh avoids; absent for none
  int32_t SlotTypeHistoryCapacity = 0;
  engine::UtcTime NextRenewTime;  // the end of the period; the minimum before the first one
  bool IsRelativeTime = false;    // whether the period begins with the quest
  int64_t DurationInSeconds = 0;
  core::UniqueId CurrentQuestId;  // empty until it is accepted
  int32_t Priority = 0;

  bool IsNew() const { return NextRenewTime == engine::UtcTime::Min(); }
  bool IsDue(engine::UtcTime now) const { return NextRenewTime <= now; }
  void ApplySettings(const QuestSlotSettingsData& slotSettingsData);
  std::string ToLogText() const;
};

// How often the account has taken the reward of a quest.
struct QuestHistoryData {
  ENGINE_RECORD(QuestHistoryData)
  core::UniqueId QuestDataId;
  int32_t CompletionsCount = 0;
};

struct DynamicQuestsConfigurationData {
  ENGINE_RECORD(DynamicQuestsConfigurationData)
  // The higher, the sooner a quest is drawn again. What isn't here has the highest rating.
  engine::OrderedMap<core::UniqueId, int32_t> RatingByQuestDataId;
  std::vector<QuestHistoryData> QuestHistory;
};

}  // namespace meta
