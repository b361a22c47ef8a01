#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "battle/rules/session/QuestMessages.h"
#include "core/wire/IOperationHandler.h"
#include "meta/quests/QuestFactory.h"

namespace core {
class EventManager;
class OperationProcessor;
class GameEventArgs;
}  // namespace core

namespace battle {

class AnalyticManager;
class BattleSession;

// The quests of the client's own player in a raid, for screens. The server decides about quests; progress that only
// this client can see is added at once, until the server's next message.
class ClientSessionQuestManager final : private core::GenericOperationHandler<QuestProgressUpdatedMessage> {
 public:
  // All arguments have to outlive the manager.
  ClientSessionQuestManager(BattleSession& battleSession, core::OperationProcessor& operationProcessor,
                            core::EventManager& eventManager, AnalyticManager& analyticManager,
                            const items::IItemTemplatesRepository& itemTemplatesRepository);
  ~ClientSessionQuestManager() override;

  // Call it when the server has let the player in, also after a disconnection. Applies progress that arrived before.
  void SetPlayerQuests(meta::QuestInfo questInfo);
  const meta::QuestInfo* GetPlayerQuests() const { return _playerQuests.get(); }  // null before SetPlayerQuests

 private:
  void HandleOperation(const QuestProgressUpdatedMessage& message, const core::ConnectionIdPtr& sender) override;
  void Apply(const meta::QuestStateCompressed& state);
  template <class Event>
  void Predict();
  void PredictProgress(const core::GameEventArgs& gameEvent);

  BattleSession& _battleSession;
  core::OperationProcessor& _operationProcessor;
  core::EventManager& _eventManager;
  AnalyticManager& _analyticManager;
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  std::unique_ptr<meta::QuestInfo> _playerQuests;
  std::vector<meta::QuestStateCompressed> _changedQuestStateBuffer;  // progress that arrived before SetPlayerQuests
};

}  // namespace battle
