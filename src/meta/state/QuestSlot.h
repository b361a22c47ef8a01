#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "engine/types/TypeInfo.h"

// The state of an account's dynamic quests. Saved with the account, but never sent.
namespace meta {

struct QuestSlotSettingsData;

// A slot has one dynamic quest at a time, until its period is over.
struct QuestSlot {
  ENGINE_RECORD(QuestSlot)
  static constexpr int32_t kInvalidQuestTypeId = -1;

  core::UniqueId SlotId;           // the id in the slot's settings
  int32_t CurrentQuestTypeId = 0;  // invalid: there was no quest for the slot
  core::UniqueId CurrentQuestDataId;
  int32_t QuestSlotTypeId = 0;                          // of the current quest
  std::vector<int32_t> QuestSlotTypeIds;                // possible types of the slot
  std::optional<std::vector<int32_t>> SlotTypeHistory;  // recent types, which a paid refresh avoids
  int32_t SlotTypeHistoryCapacity = 0;
  engine::UtcTime NextRenewTime;  // the end of the period; the minimum: no quest yet
  bool IsRelativeTime = false;    // the period begins with the quest
  int64_t DurationInSeconds = 0;
  core::UniqueId CurrentQuestId;  // empty until the quest is accepted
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
  // Quests with higher ratings are selected sooner. Missing quests have the highest rating.
  engine::OrderedMap<core::UniqueId, int32_t> RatingByQuestDataId;
  std::vector<QuestHistoryData> QuestHistory;
};

}  // namespace meta
