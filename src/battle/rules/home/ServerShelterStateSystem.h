#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "battle/rules/items/PlayerOperationHandlers.h"
#include "battle/rules/modes/GameModeAccessPoint.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ServerSessionNotificationManager.h"
#include "battle/rules/session/SessionConnectionManager.h"
#include "battle/rules/world/SceneObjectManager.h"
#include "core/wire/IOperationHandler.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class EventManager;
class JsonAbstractionSerializer;
}  // namespace core

namespace battle {

class ISessionAccountEquipmentRepository;

// The server side of the shelter, which runs inside the client. Owns the session of its only player, lets the player in
// with the equipment of the account, and answers as soon as there is a spawn point for the character.
//
// Not created automatically: the owner of the shelter adds the system to the shelter's world, passes the game mode and
// the account, and destroys it before the services that it uses.
class ServerShelterStateSystem final : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint> {
 public:
  ENGINE_TYPE(ServerShelterStateSystem)
  static void Place(engine::SystemPlace& p);

  struct Services {
    core::OperationProcessor& OperationProcessor;
    core::EventManager& EventManager;
    items::IIdProvider& IdProvider;
    core::ILoadableRepositoryManager& LoadableRepositoryManager;  // with all repositories loaded
    const core::JsonAbstractionSerializer& Serializer;
  };

  explicit ServerShelterStateSystem(const Services& services);
  ~ServerShelterStateSystem() override;

  battle::BattleSession& BattleSession() { return *_battleSession; }  // this and the next: from OnCreate on
  ServerSessionNotificationManager& NotificationManager() { return *_notificationManager; }

  void SetGameMode(IServerGameMode& gameMode);
  // Call it before the player joins.
  void ConnectAccount(const meta::Account& account);

 private:
  class GoInBattleRequestHandler final : public core::GenericOperationHandler<GoInBattleRequest> {
   public:
    explicit GoInBattleRequestHandler(ServerShelterStateSystem& owner) : _owner(owner) {}

   protected:
    void HandleOperation(const GoInBattleRequest& request, const core::ConnectionIdPtr& sender) override;

   private:
    ServerShelterStateSystem& _owner;
  };

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void SpawnPlayer(const core::UniqueId& accountId, int32_t playerId, engine::Entity connection);
  void SendGoInBattleResponse(engine::Entity connection);

  const Services _services;
  GoInBattleRequestHandler _goInBattleRequestHandler;
  std::optional<SceneObjectManager> _sceneObjectManager;
  std::optional<battle::BattleSession> _battleSession;
  std::optional<ServerSessionNotificationManager> _notificationManager;
  std::unique_ptr<ISessionAccountEquipmentRepository> _sessionAccountEquipmentRepository;
  std::optional<SessionConnectionManager> _sessionConnectionManager;
  std::optional<PlayerOperationHandlers> _playerOperationHandlers;
  IServerGameMode* _gameMode = nullptr;
  const meta::Account* _connectedAccount = nullptr;
  uint8_t _playerIdIteration = 0;
  engine::EntityQuery _assignedConnections;
};

}  // namespace battle
