#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"

namespace battle {

// Keeps track of the quests of a session's players. All ids are those of the quests' design data.
class ServerSessionQuestManager {
 public:
  virtual ~ServerSessionQuestManager() = default;

  virtual std::vector<core::UniqueId> GetPlayerActiveQuests(int32_t playerId) const = 0;
  virtual std::vector<core::UniqueId> GetPlayerCompletedQuestDataIds(int32_t playerId) const = 0;
  virtual std::vector<core::UniqueId> GetPlayerReadyToGiveRewardQuestDataIds(int32_t playerId) const = 0;
};

}  // namespace battle
