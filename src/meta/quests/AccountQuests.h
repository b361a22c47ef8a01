#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "engine/types/AnyValue.h"
#include "meta/quests/daily/QuestSlot.h"
#include "meta/quests/rewards/QuestReward.h"

// The quests of an account as they are stored and sent. QuestFactory makes running quests of them.
namespace meta {

struct QuestObjectiveStateCompressed {
  ENGINE_RECORD(QuestObjectiveStateCompressed)
  int64_t Progress = 0;
  std::optional<engine::OrderedMap<int32_t, engine::AnyValue>> AdditionalData;

  // Null when there is none.
  const engine::AnyValue* GetAdditional(int32_t key) const;
  void SetAdditional(int32_t key, engine::AnyValue value);
};

struct QuestStageCompressed {
  ENGINE_RECORD(QuestStageCompressed)
  std::vector<QuestObjectiveStateCompressed> Objectives;
  bool IsCompleted = false;
};

// A quest that the player has accepted.
struct QuestStateCompressed {
  ENGINE_RECORD(QuestStateCompressed)
  core::UniqueId Id;
  core::UniqueId DataId;
  std::vector<QuestStageCompressed> Stages;
  std::optional<QuestRewardByCompletionType> OverrideRewards;  // in place of the data's
};

// A quest that is finished.
struct ReadyToGiveRewardQuestInfo {
  ENGINE_RECORD(ReadyToGiveRewardQuestInfo)
  core::UniqueId QuestId;
  core::UniqueId QuestDataId;
  QuestCompletionType CompletionType = QuestCompletionType::None;
  std::optional<QuestStateCompressed> CompressedState;  // of a quest with overrides
};

// How far an account is with its quests.
struct AccountQuests {
  ENGINE_RECORD(AccountQuests)
  std::vector<core::UniqueId> AvailableQuestsDataId;
  core::UniqueId SpoilerQuestDataId;  // a glimpse of what comes next
  std::vector<QuestStateCompressed> ActiveQuests;
  std::vector<ReadyToGiveRewardQuestInfo> ReadyToGiveRewardQuests;
  std::vector<ReadyToGiveRewardQuestInfo> CompletedQuests;          // with their rewards given
  engine::UtcTime ClosestForcedRenewTime = engine::UtcTime::Max();  // of dynamic quests
  // Only known to the side that draws dynamic quests.
  std::vector<QuestSlot> DynamicQuestSlots;
  meta::DynamicQuestsConfigurationData DynamicQuestsConfigurationData;
};

}  // namespace meta
