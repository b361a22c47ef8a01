#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "battle/rules/session/QuestInteractiveObjectsManager.h"
#include "battle/rules/session/QuestMessages.h"
#include "core/wire/IOperationHandler.h"
#include "engine/base/OrderedMap.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/objectives/StageProgressCheckers.h"
#include "meta/session/BattlePlayerStatistics.h"
#include "meta/state/AccountNotifications.h"

namespace core {
class EventManager;
class OperationProcessor;
}  // namespace core

namespace items {
class ContainerChangedEventArgs;
}

namespace battle {

class BattleSession;
class IScriptingManager;
class ServerSessionNotificationManager;

// Decides about the quests of a session's players: passes the events of each player to the quests that the player has
// brought along, and sends the player their progress. Runs the scripts of the quests, and activates the objects of the
// map that quests need.
//
// Quests that are completed in the raid stay among the active ones until the meta services have the report.
class ServerSessionQuestManager final
    : private core::GenericOperationHandler<ClientObjectiveProgressConfirmationMessage> {
 public:
  // All arguments have to outlive the manager.
  ServerSessionQuestManager(core::OperationProcessor& operationProcessor, BattleSession& battleSession,
                            core::EventManager& eventManager, ServerSessionNotificationManager& notificationManager,
                            IScriptingManager& scriptingManager,
                            const items::IItemTemplatesRepository& itemTemplatesRepository);
  ~ServerSessionQuestManager() override;

  void SetPlayerQuests(int32_t playerId, meta::QuestInfo questInfo);
  bool HasPlayerActiveQuests(int32_t playerId) const { return _playersQuests.Has(playerId); }  // the list may be empty

  // These return empty lists for unknown players.
  std::vector<meta::QuestPtr> GetPlayerActiveQuests(int32_t playerId) const;
  std::vector<core::UniqueId> GetPlayerActiveQuestDataIds(int32_t playerId) const;
  std::vector<core::UniqueId> GetPlayerCompletedQuestDataIds(int32_t playerId) const;
  std::vector<core::UniqueId> GetPlayerReadyToGiveRewardQuestDataIds(int32_t playerId) const;
  meta::AccountQuests GetPlayerActiveQuestsToSendToClient(int32_t playerId) const;
  // An active quest of any player, by the quest's own id. Null when there is none.
  meta::Quest* GetQuest(const core::UniqueId& questId) const;

  // Sends the players the changes of their quests. Call it once a frame.
  void FlushChanges();
  // Tells the quests how the raid ended for the player, and returns their states for the report.
  std::vector<meta::QuestStateCompressed> FinalizeQuestsForSessionEnd(int32_t playerId,
                                                                      meta::FinishedBattleResult finishedBattleResult);

 private:
  struct QuestsContext {
    std::vector<meta::QuestPtr> ActiveQuests;
    std::vector<core::UniqueId> CompletedQuestDataIds;
    std::vector<meta::ReadyToGiveRewardQuestInfo> ReadyToGiveRewardQuests;
    // Changes since the last flush.
    std::vector<meta::Notification> Notifications;
    std::vector<meta::QuestPtr> ChangedQuests;  // one entry for each change
  };
  // Which stages of a quest an event is passed to.
  struct EventReach {
    bool PassThroughAllStages;
    bool HandleModifiersThroughAllStages;
  };

  template <class Event>
  void Watch(EventReach reach = {});
  void HandleEvent(int32_t playerId, const core::GameEventArgs& gameEvent, EventReach reach = {});
  void HandleContainerChanged(const items::ContainerChangedEventArgs& eventArgs);
  void HandleObjectiveProgressChanged(const meta::QuestObjectiveProgressChangedEventArgs& eventArgs);
  void HandleOperation(const ClientObjectiveProgressConfirmationMessage& message,
                       const core::ConnectionIdPtr& sender) override;

  void RunScripts(int32_t playerId, const meta::Quest& quest);
  void UpdateScriptProperties(const meta::Quest& quest, const meta::QuestProgress& progress) const;
  void FlushChangesForPlayer(int32_t playerId);

  core::OperationProcessor& _operationProcessor;
  BattleSession& _battleSession;
  core::EventManager& _eventManager;
  ServerSessionNotificationManager& _notificationManager;
  IScriptingManager& _scriptingManager;
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  QuestInteractiveObjectsManager _interactiveObjectsManager;
  meta::StageProgressSessionServerChecker _stageProgressChecker;

  engine::OrderedMap<int32_t, QuestsContext> _playersQuests;
  std::unordered_map<core::UniqueId, meta::QuestPtr> _quests;
  engine::OrderedSet<int32_t> _playersWithChangedQuests;
};

}  // namespace battle
