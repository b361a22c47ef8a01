#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "engine/types/TypeInfo.h"

namespace meta {

// A quest that the player has accepted.
struct QuestStateCompressed {
  ENGINE_RECORD(QuestStateCompressed)
  core::UniqueId Id;
  core::UniqueId DataId;
};

// A quest that is finished.
struct ReadyToGiveRewardQuestInfo {
  ENGINE_RECORD(ReadyToGiveRewardQuestInfo)
  core::UniqueId QuestId;
  core::UniqueId QuestDataId;
};

// How far an account is with its quests.
struct AccountQuests {
  ENGINE_RECORD(AccountQuests)
  std::vector<QuestStateCompressed> ActiveQuests;
  std::vector<ReadyToGiveRewardQuestInfo> ReadyToGiveRewardQuests;
  std::vector<ReadyToGiveRewardQuestInfo> CompletedQuests;  // with their rewards given
};

}  // namespace meta
