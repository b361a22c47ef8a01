/*
 * Asks the server for a place in the session and, on a valid answer, sets up the game mode,
 * publishes the notifications and reports the client as ready. The constructor sends the request;
 * the rest happens in HandleOperation.
 */
#include "app/client/SessionEntry.h"

#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "engine/replication/Connection.h"
#include "engine/replication/RemoteCall.h"
#include "meta/notifications/NotificationEvents.h"
#include "net/session/HandshakeMessages.h"

namespace app {

namespace {

const engine::Logger kLog = engine::Logger::Get("SessionEntry");

}

SessionEntry::SessionEntry(engine::World& world, engine::Entity connection, const core::UniqueId& accountId,
                           core::EventManager& eventManager)
    : _world(world),
      _eventManager(eventManager),
      _channel(world),
      _notificationManager(_channel.Processor(), eventManager) {
  // Registered before the request is sent, so that the response finds its handler.
  _channel.Processor().RegisterOperationHandler(*this);
  world.Add(connection, engine::InGame());
  battle::GoInBattleRequest request;
  request.AccountId = accountId;
  _channel.Processor().Send(request, nullptr);
}

SessionEntry::~SessionEntry() {
  // The game mode is null until a valid response has arrived.
  if (_gameMode) _gameMode->Shutdown();
}

void SessionEntry::HandleOperation(const battle::GoInBattleResponse& response, const core::ConnectionIdPtr&) {
  // An id of -1 ends the entry here: no game mode is set and ReadyForBattleRequest isn't sent.
  if (response.PlayerId == -1) return kLog.Error("Received invalid player id");
  kLog.Info("Received GoInBattleResponse (PlayerId={PlayerId};EquipmentId={EquipmentId})", response.PlayerId,
            response.EquipmentDto.Id);
  battle::IClientGameMode::Change(_gameMode, response.GameModeType, *_world.Get(), _channel.Processor(), _eventManager);
  _eventManager.Publish(
      meta::InitialSessionNotificationsEventArgs(response.Notifications.value_or(meta::AccountNotifications())));
  engine::Call(*_world.Get(), net::ReadyForBattleRequest(), engine::ToServer());
}

}  // namespace app
