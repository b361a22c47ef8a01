#pragma once

#include <string>
#include <vector>

#include "battle/raid/RaidServices.h"
#include "battle/rules/items/PlayerOperationHandlers.h"
#include "battle/rules/session/BattleOperationHandlers.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/session/SessionConnectionManager.h"
#include "core/wire/IOperationHandler.h"
#include "engine/base/OrderedMap.h"
#include "net/session/HandshakeMessages.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {

// Lets players into a raid, sends them the state that they need to play, and keeps their characters while they are
// disconnected. PlayerResultsSystem handles the end of the raid for a player.
//
// Not created automatically: the battle state adds the system to the world, and destroys it before its services.
class ServerBattleStateSystem final : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint> {
 public:
  ENGINE_TYPE(ServerBattleStateSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit ServerBattleStateSystem(const RaidServices& services);
  ~ServerBattleStateSystem() override;

  // Whether the account may join over that connection. Call it again while it returns Processing.
  net::AccountConnectedStatus HandleAccountConnected(const std::string& accountToken, engine::Entity connection);
  bool IsAllowed(engine::Entity connection) const;

 private:
  // On a connection whose player has sent a valid token.
  struct Admission {
    std::string AccountToken;  // verified
    core::UniqueId AccountId;
    net::AccountConnectedStatus Status = net::AccountConnectedStatus::Processing;
  };
  // On a connection without an accepted player: since when, in seconds of the world.
  struct Stranger {
    double Since = 0;
  };
  struct WaitingRequest {
    core::UniqueId AccountId;
    engine::Entity Connection;
  };

  class GoInBattleRequestHandler final : public core::GenericOperationHandler<GoInBattleRequest> {
   public:
    explicit GoInBattleRequestHandler(ServerBattleStateSystem& owner) : _owner(owner) {}

   protected:
    void HandleOperation(const GoInBattleRequest& request, const core::ConnectionIdPtr& sender) override;

   private:
    ServerBattleStateSystem& _owner;
  };

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  // Null when the token is invalid, or belongs to another account than the connection's first token.
  Admission* ReadToken(const std::string& accountToken, engine::Entity connection);
  bool IsGenuine(const std::string& accountToken, const core::UniqueId& accountId) const;
  bool IsUndecided(engine::Entity connection) const;
  void EndConnectionsOfStrangers();
  void HandleWaitingRequests();
  void AddPendingConnection(const WaitingRequest& request);
  // -1 when the account can't play any more, or is just joining over another connection.
  int32_t GetPlayerId(const core::UniqueId& accountId);
  bool IsBeingAdmitted(int32_t playerId) const;
  bool IsUsable(int32_t playerId) const;
  bool HasFinished(const core::UniqueId& accountId) const;

  void UpdatePendingConnections();
  void UpdateGoInBattleResponse();
  void AnswerRequest(engine::Entity connection);
  void UpdateDisconnectedPlayers();
  void HandlePlayerDisconnected(int32_t playerId);

  const RaidServices _services;
  BattleSession& _battleSession;
  SessionConnectionManager _sessionConnectionManager;
  GoInBattleRequestHandler _goInBattleRequestHandler;
  ApplySelfKillHandler _applySelfKillHandler;
  PlayerOperationHandlers _playerOperationHandlers;
  std::vector<WaitingRequest> _waitingRequests;  // requests of players who aren't accepted yet
  std::vector<PlayerConnectionInfo> _pendingPlayerConnections;
  engine::OrderedSet<int32_t> _startedPlayers;  // whose quests know that the raid has begun
  engine::EntityQuery _accountMessages;
  engine::EntityQuery _assignedConnections;
  engine::EntityQuery _lostConnections;
  engine::EntityQuery _connections;
};

}  // namespace battle
