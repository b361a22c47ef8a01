#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "battle/client/modes/BattleResults.h"
#include "battle/rules/items/ClientItemHandlers.h"
#include "battle/rules/modes/ClientGameModes.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ClientSessionQuestManager.h"
#include "battle/rules/world/SceneObjectManager.h"
#include "core/wire/IOperationHandler.h"
#include "engine/entity/System.h"
#include "items/operations/processing/ItemsOperationReceiver.h"
#include "meta/shops/PriceManagers.h"
#include "net/time/GameTime.h"

namespace core {
class EventManager;
}

namespace battle {

class AnalyticManager;

// The client's side of a raid: its session, which knows of the own player what the server has told, and what becomes of
// him there.
//
// It isn't made by itself: the state of the battle adds it to the world, and ends it before its services.
class ClientBattleStateSystem final : public engine::System,
                                      private core::GenericOperationHandler<GoInBattleResponse>,
                                      private core::GenericOperationHandler<BattleFinishedMessage> {
 public:
  ENGINE_TYPE(ClientBattleStateSystem)
  static void Place(engine::SystemPlace& p);

  struct Services {
    meta::Account& PlayerAccount;
    core::OperationProcessor& OperationProcessor;
    core::EventManager& EventManager;
    battle::AnalyticManager& AnalyticManager;
    core::ILoadableRepositoryManager& LoadableRepositoryManager;  // loaded
    const core::JsonAbstractionSerializer& Serializer;
  };
  // Who wants to know; any of them may be missing.
  struct Listeners {
    std::function<void(const BattleResults&)> OnBattleFinished;         // the raid is over for the player
    std::function<void(const BattleResults&)> OnBattleResults;          // there is more to show than at first
    std::function<void(const BattleResults&)> OnBattleResultsReceived;  // what came of it; before the others
    std::function<void()> OnGoInBattleResponseFailed;                   // there is no place for him
  };

  explicit ClientBattleStateSystem(const Services& services, Listeners listeners = {});
  ~ClientBattleStateSystem() override;

  // Asks the server for a place. It may let the player in more than once: after a lost connection, too.
  void GoInBattle() const;
  // What the player has begun to do with items, when the server can't hear of it any more.
  void AbortItemOperations();

  int32_t PlayerId() const { return _playerId; }                      // -1 until the server has let him in
  battle::BattleSession& BattleSession() { return *_battleSession; }  // these two from OnCreate on
  ClientSessionQuestManager& SessionQuestManager() { return *_sessionQuestManager; }
  meta::SessionPriceManager& SessionPriceManager() { return *_sessionPriceManager; }

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  void HandleOperation(const GoInBattleResponse& response, const core::ConnectionIdPtr& sender) override;
  void HandleOperation(const BattleFinishedMessage& message, const core::ConnectionIdPtr& sender) override;
  void AddLocalPlayer(const GoInBattleResponse& response, engine::Entity connection);
  void SetPlayerQuests(const GoInBattleResponse& response);
  void UpdateAccount(const BattleFinishedMessage& message);
  float GetDeathCameraDuration() const;

  const Services _services;
  const Listeners _listeners;
  std::optional<net::GlobalGameTimeProvider> _globalGameTimeProvider;
  std::optional<SceneObjectManager> _sceneObjectManager;
  std::optional<battle::BattleSession> _battleSession;
  std::unique_ptr<items::Equipment> _equipment;  // the player's
  std::optional<ClientSessionQuestManager> _sessionQuestManager;
  std::optional<ClientItemHandlers> _itemHandlers;
  std::optional<items::ItemsOperationReceiver> _itemsOperationReceiver;
  std::optional<meta::SessionPriceManager> _sessionPriceManager;
  std::shared_ptr<IClientGameMode> _gameMode;
  int32_t _playerId = -1;
  std::optional<BattleResults> _delayedBattleResults;  // while the player watches his dead body
  float _delayedBattleResultsTimer = 0;
};

}  // namespace battle
