#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "engine/types/AnyValue.h"
#include "meta/state/QuestReward.h"
#include "meta/state/QuestSlot.h"

// The quests of an account as they are saved and sent. QuestFactory converts them to Quest objects.
namespace meta {

struct QuestObjectiveStateCompressed {
  ENGINE_RECORD(QuestObjectiveStateCompressed)
  int64_t Progress = 0;
  std::optional<engine::OrderedMap<int32_t, engine::AnyValue>> AdditionalData;

  // Null for an unknown key.
  const engine::AnyValue* GetAdditional(int32_t key) const;
  void SetAdditional(int32_t key, engine::AnyValue value);
};

struct QuestStageCompressed {
  ENGINE_RECORD(QuestStageCompressed)
  std::vector<QuestObjectiveStateCompressed> Objectives;
  bool IsCompleted = false;
};

// The state of a quest that the player has accepted.
struct QuestStateCompressed {
  ENGINE_RECORD(QuestStateCompressed)
  core::UniqueId Id;
  core::UniqueId DataId;
  std::vector<QuestStageCompressed> Stages;
  std::optional<QuestRewardByCompletionType> OverrideRewards;  // replace the rewards of the quest's data
};

// A finished quest.
struct ReadyToGiveRewardQuestInfo {
  ENGINE_RECORD(ReadyToGiveRewardQuestInfo)
  core::UniqueId QuestId;
  core::UniqueId QuestDataId;
  QuestCompletionType CompletionType = QuestCompletionType::None;
  std::optional<QuestStateCompressed> CompressedState;  // only for quests with overrides
};

// The state of an account's quests.
struct AccountQuests {
  ENGINE_RECORD(AccountQuests)
  std::vector<core::UniqueId> AvailableQuestsDataId;
  core::UniqueId SpoilerQuestDataId;  // a quest that is shown before it is available
  std::vector<QuestStateCompressed> ActiveQuests;
  std::vector<ReadyToGiveRewardQuestInfo> ReadyToGiveRewardQuests;
  std::vector<ReadyToGiveRewardQuestInfo> CompletedQuests;          // the rewards were taken
  engine::UtcTime ClosestForcedRenewTime = engine::UtcTime::Max();  // of dynamic quests
  // Only known to the side that selects dynamic quests.
  std::vector<QuestSlot> DynamicQuestSlots;
  meta::DynamicQuestsConfigurationData DynamicQuestsConfigurationData;
};

}  // namespace meta
