#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "battle/rules/session/QuestInteractiveObjectsManager.h"
#include "battle/rules/session/QuestMessages.h"
#include "core/wire/IOperationHandler.h"
#include "engine/base/OrderedMap.h"
#include "meta/notifications/AccountNotifications.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/objectives/StageProgressCheckers.h"
#include "meta/session/BattlePlayerStatistics.h"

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

// Decides about the quests of a session's players: passes what happens to each player on to the quests that he has
// brought along, and tells him what has changed. Runs the scripts of the quests, and has the things on the map that
// they are about made usable for him.
//
// Quests that are finished in the raid stay among the active ones until the meta side has the report.
class ServerSessionQuestManager final
    : private core::GenericOperationHandler<ClientObjectiveProgressConfirmationMessage> {
 public:
  // All of these have to outlive it.
  ServerSessionQuestManager(core::OperationProcessor& operationProcessor, BattleSession& battleSession,
                            core::EventManager& eventManager, ServerSessionNotificationManager& notificationManager,
                            IScriptingManager& scriptingManager,
                            const items::IItemTemplatesRepository& itemTemplatesRepository);
  ~ServerSessionQuestManager() override;

  void SetPlayerQuests(int32_t playerId, meta::QuestInfo questInfo);
  bool HasPlayerActiveQuests(int32_t playerId) const { return _playersQuests.Has(playerId); }  // they were set

  // Nothing for unknown players.
  std::vector<meta::QuestPtr> GetPlayerActiveQuests(int32_t playerId) const;
  std::vector<core::UniqueId> GetPlayerActiveQuestDataIds(int32_t playerId) const;
  std::vector<core::UniqueId> GetPlayerCompletedQuestDataIds(int32_t playerId) const;
  std::vector<core::UniqueId> GetPlayerReadyToGiveRewardQuestDataIds(int32_t playerId) const;
  meta::AccountQuests GetPlayerActiveQuestsToSendToClient(int32_t playerId) const;
  // A running quest by its own id, whosever it is. Null when there is none.
  meta::Quest* GetQuest(const core::UniqueId& questId) const;

  // Tells the players what has changed. Once a frame.
  void FlushChanges();
  // Lets the quests know how it ended for the player, and gives them as they are reported.
  std::vector<meta::QuestStateCompressed> FinalizeQuestsForSessionEnd(int32_t playerId,
                                                                      meta::FinishedBattleResult finishedBattleResult);

 private:
  struct QuestsContext {
    std::vector<meta::QuestPtr> ActiveQuests;
    std::vector<core::UniqueId> CompletedQuestDataIds;
    std::vector<meta::ReadyToGiveRewardQuestInfo> ReadyToGiveRewardQuests;
    // Since the last flush.
    std::vector<meta::Notification> Notifications;
    std::vector<meta::QuestPtr> ChangedQuests;  // once for each change
  };
  // How far an event goes within a quest.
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
