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

// The quests of the client's own player in a raid, as the screens show them. The server decides about them; what only
// this client sees happen moves them on at once, until the server's next word.
class ClientSessionQuestManager final : private core::GenericOperationHandler<QuestProgressUpdatedMessage> {
 public:
  // All of these have to outlive it.
  ClientSessionQuestManager(BattleSession& battleSession, core::OperationProcessor& operationProcessor,
                            core::EventManager& eventManager, AnalyticManager& analyticManager,
                            const items::IItemTemplatesRepository& itemTemplatesRepository);
  ~ClientSessionQuestManager() override;

  // When the server has let the player in, and again when he has come back. What the server said before is made up for.
  void SetPlayerQuests(meta::QuestInfo questInfo);
  const meta::QuestInfo* GetPlayerQuests() const { return _playerQuests.get(); }  // null before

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
  std::vector<meta::QuestStateCompressed> _changedQuestStateBuffer;  // until the quests are set
};

}  // namespace battle
