#pragma once

#include "battle/modes/ClientGameModes.h"
#include "battle/session/BattleResults.h"
#include "battle/session/ClientSessionNotificationManager.h"
#include "core/wire/IOperationHandler.h"
#include "engine/entity/Worlds.h"
#include "net/rpc/OperationChannel.h"

namespace app {

// A client's way into a session, be it a raid or the shelter, from a connection on which the server knows who it is:
// asks for a place, and then for a character. So far the client sees nothing of what it is told.
class SessionEntry final : private core::GenericOperationHandler<battle::GoInBattleResponse>,
                           private core::GenericOperationHandler<battle::BattleFinishedMessage> {
 public:
  // The bus hears of the session's game mode.
  SessionEntry(engine::World& world, engine::Entity connection, const core::UniqueId& accountId,
               core::EventManager& eventManager);
  ~SessionEntry();

  void Update() { _channel.Update(); }  // once a frame
  meta::IClientNotificationManager& NotificationManager() { return _notificationManager; }
  // The player knows how the raid has ended, and what came of it; or there was no place for him.
  bool IsFinished() const { return _isRefused || _results.ResultDataExists; }

 private:
  void InitializeGameMode(battle::GameMode gameModeType);
  void HandleOperation(const battle::GoInBattleResponse& response, const core::ConnectionIdPtr& sender) override;
  void HandleOperation(const battle::BattleFinishedMessage& message, const core::ConnectionIdPtr& sender) override;

  const engine::WorldRef _world;
  core::EventManager& _eventManager;
  net::OperationChannel _channel;
  battle::ClientSessionNotificationManager _notificationManager;
  std::shared_ptr<battle::IClientGameMode> _gameMode;
  bool _isRefused = false;
  battle::BattleResults _results;
};

}  // namespace app
