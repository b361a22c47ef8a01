#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "meta/quests/AccountQuests.h"
#include "meta/session/BattlePlayerStatistics.h"

namespace meta {
class Quest;
}

namespace battle {

// Keeps track of the quests of a session's players. All ids are those of the quests' design data.
class ServerSessionQuestManager {
 public:
  virtual ~ServerSessionQuestManager() = default;

  virtual void SetPlayerQuests(int32_t playerId, meta::AccountQuests quests) = 0;
  virtual meta::AccountQuests GetPlayerActiveQuestsToSendToClient(int32_t playerId) const = 0;
  virtual std::vector<core::UniqueId> GetPlayerActiveQuests(int32_t playerId) const = 0;
  virtual std::vector<core::UniqueId> GetPlayerCompletedQuestDataIds(int32_t playerId) const = 0;
  virtual std::vector<core::UniqueId> GetPlayerReadyToGiveRewardQuestDataIds(int32_t playerId) const = 0;
  virtual bool HasPlayerActiveQuests(int32_t playerId) const = 0;  // they were set
  // A running quest by its own id, whosever it is. Null when there is none.
  virtual meta::Quest* GetQuest(const core::UniqueId& questId) const = 0;
  // Tells the players what has changed. Once a frame.
  virtual void FlushChanges() = 0;
  // Gives the quests as they are reported.
  virtual std::vector<meta::QuestStateCompressed> FinalizeQuestsForSessionEnd(int32_t playerId,
                                                                              meta::FinishedBattleResult result) = 0;
};

// Quests stay as the players brought them: nothing advances them yet.
class UnchangedSessionQuests : public ServerSessionQuestManager {
 public:
  void SetPlayerQuests(int32_t playerId, meta::AccountQuests quests) override;
  meta::AccountQuests GetPlayerActiveQuestsToSendToClient(int32_t playerId) const override;
  std::vector<core::UniqueId> GetPlayerActiveQuests(int32_t playerId) const override;
  std::vector<core::UniqueId> GetPlayerCompletedQuestDataIds(int32_t playerId) const override;
  std::vector<core::UniqueId> GetPlayerReadyToGiveRewardQuestDataIds(int32_t playerId) const override;
  bool HasPlayerActiveQuests(int32_t playerId) const override { return _quests.Has(playerId); }
  meta::Quest* GetQuest(const core::UniqueId&) const override { return nullptr; }
  void FlushChanges() override {}
  std::vector<meta::QuestStateCompressed> FinalizeQuestsForSessionEnd(int32_t playerId,
                                                                      meta::FinishedBattleResult) override {
    return GetPlayerActiveQuestsToSendToClient(playerId).ActiveQuests;
  }

 private:
  engine::OrderedMap<int32_t, meta::AccountQuests> _quests;
};

// The ids of the quests' design data.
std::vector<core::UniqueId> QuestDataIds(const std::vector<meta::QuestStateCompressed>& quests);
std::vector<core::UniqueId> QuestDataIds(const std::vector<meta::ReadyToGiveRewardQuestInfo>& quests);

}  // namespace battle
