#pragma once

#include "battle/rules/modes/ClientGameModes.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/session/ClientSessionNotificationManager.h"
#include "core/wire/IOperationHandler.h"
#include "engine/entity/Worlds.h"
#include "net/rpc/OperationChannel.h"

namespace app {

// Brings a client into the world of its shelter, from a connection on which the server knows the player: asks for a
// place in the session, and then for a character.
class SessionEntry final : private core::GenericOperationHandler<battle::GoInBattleResponse> {
 public:
  // Publishes the session's game mode on the event bus.
  SessionEntry(engine::World& world, engine::Entity connection, const core::UniqueId& accountId,
               core::EventManager& eventManager);
  ~SessionEntry();

  void Update() { _channel.Update(); }  // once a frame

 private:
  void HandleOperation(const battle::GoInBattleResponse& response, const core::ConnectionIdPtr& sender) override;

  const engine::WorldRef _world;
  core::EventManager& _eventManager;
  net::OperationChannel _channel;
  battle::ClientSessionNotificationManager _notificationManager;
  std::shared_ptr<battle::IClientGameMode> _gameMode;
};

}  // namespace app
