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

// The client's side of a raid: owns the client's session, which knows the player as far as the server has sent it, and
// receives the player's result.
//
// Not created automatically: the battle state adds the system to the world, and destroys it before its services.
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
    core::ILoadableRepositoryManager& LoadableRepositoryManager;  // with all repositories loaded
    const core::JsonAbstractionSerializer& Serializer;
  };
  // Functions that are called about the raid's end; each may be empty.
  struct Listeners {
    std::function<void(const BattleResults&)> OnBattleFinished;         // the raid is over for the player
    std::function<void(const BattleResults&)> OnBattleResults;          // the results are complete now
    std::function<void(const BattleResults&)> OnBattleResultsReceived;  // the meta services have sent them; comes first
    std::function<void(const GoInBattleResponse&)> OnGoInBattleResponseFailed;  // the server has refused the player
    // False for guests: the server takes them for beginners, and their account stays as it was. Asked only once the
    // player has an equipment.
    std::function<bool()> IsAccountKept;
  };

  explicit ClientBattleStateSystem(const Services& services, Listeners listeners = {});
  ~ClientBattleStateSystem() override;

  // Asks the server to let the player in. The server may answer more than once, also after a lost connection.
  void GoInBattle() const;
  // Aborts the player's operations on items, when the server can't receive them any more.
  void AbortItemOperations();

  int32_t PlayerId() const { return _playerId; }  // -1 until the server has let the player in
  const items::Equipment* PlayerEquipment() const { return _equipment.get(); }  // null until then
  battle::BattleSession& BattleSession() { return *_battleSession; }            // this and the next: from OnCreate on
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
  std::unique_ptr<items::Equipment> _equipment;  // the player's equipment
  std::optional<int32_t> _moneyAtStart;          // in the equipment, when the player first came in
  std::optional<ClientSessionQuestManager> _sessionQuestManager;
  std::optional<ClientItemHandlers> _itemHandlers;
  std::optional<items::ItemsOperationReceiver> _itemsOperationReceiver;
  std::optional<meta::SessionPriceManager> _sessionPriceManager;
  std::shared_ptr<IClientGameMode> _gameMode;
  int32_t _playerId = -1;
  std::optional<BattleResults> _delayedBattleResults;  // while the player sees the dead character
  float _delayedBattleResultsTimer = 0;
};

}  // namespace battle
