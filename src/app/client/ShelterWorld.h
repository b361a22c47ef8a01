#pragma once

#include <memory>
#include <optional>

#include "app/client/SessionEntry.h"
#include "battle/rules/modes/GameModeAccessPoint.h"
#include "battle/rules/session/ServerShelterStateSystem.h"
#include "core/events/EventManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/entity/Worlds.h"
#include "engine/scope/Scope.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/model/IdProvider.h"
#include "net/rpc/OperationChannel.h"
#include "net/session/BattleServerConnection.h"
#include "net/session/BattleServerConnectionListener.h"

namespace app {

class ClientGameLoop;

// The world of the shelter: a small server world inside the client, to which the client's own world is connected
// without a network, so that the same rules hold as in a raid.
class ShelterWorld final : public engine::TaskOwner {
 public:
  // Needs a loaded account, and a client world that hasn't been connected yet.
  explicit ShelterWorld(ClientGameLoop& owner);
  ~ShelterWorld();

  // Call it once a frame.
  void Update();

 private:
  static engine::World& CreateServerWorld(const engine::World& client);
  void AddAttributes(engine::World& world) const;

  engine::Task<> Enter();

  ClientGameLoop& _owner;
  const core::JsonAbstractionSerializer _serializer;
  core::ILoadableRepositoryManager& _repositories;
  engine::WorldRef _clientWorld;
  engine::WorldRef _serverWorld;

  // The server's side of the shelter.
  items::IdProvider _idProvider;
  core::EventManager _eventManager;
  battle::ServerEmptyGameMode _gameMode;
  std::optional<net::OperationChannel> _serverChannel;
  battle::ServerShelterStateSystem* _stateSystem = nullptr;
  std::unique_ptr<engine::Scope> _serverScope;

  // The client's side of the shelter.
  net::BattleServerConnection _connection;
  std::optional<SessionEntry> _entry;
};

}  // namespace app
