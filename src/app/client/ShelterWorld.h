#pragma once

#include <memory>
#include <optional>

#include "battle/rules/home/ServerShelterStateSystem.h"
#include "battle/rules/modes/GameModeAccessPoint.h"
#include "core/events/EventManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/entity/Worlds.h"
#include "engine/scope/Scope.h"
#include "items/model/IdProvider.h"
#include "net/rpc/OperationChannel.h"
#include "net/session/BattleServerConnectionListener.h"

namespace app {

class ClientGameLoop;

// The server's side of the shelter: a small server world inside the client, to which the client's own world connects
// without a network. So the player's character is moved by the same rules as in a raid.
class ShelterWorld final {
 public:
  // Create it before the shelter's scene is loaded: the objects of the scene belong to this world, too. Also lets the
  // client's world, which must not have been connected yet, reach this one.
  explicit ShelterWorld(ClientGameLoop& owner);
  ~ShelterWorld();

  // What both worlds of the shelter have in common: half as many ticks as in raids, and no systems for fights.
  static void ApplyShelterSettings(engine::World& world, core::ILoadableRepositoryManager& repositories);

  // Creates the services. Call it when the account is loaded; from then on, the account's player can come in.
  void Begin();
  // Lets an agent control the character of that player, as soon as the character exists. The player's input is ignored
  // from then on.
  void AttachAi(int32_t playerId) { _requestedAiForPlayerId = playerId; }
  // Call it once a frame.
  void Update();

  engine::World& World() const { return *_world.Get(); }
  core::EventManager& EventManager() { return _eventManager; }
  battle::BattleSession& BattleSession() { return _stateSystem->BattleSession(); }  // call it after Begin

 private:
  void BuildScope();
  void AttachRequestedAi();

  ClientGameLoop& _owner;
  const core::JsonAbstractionSerializer _serializer;
  core::ILoadableRepositoryManager& _repositories;
  engine::WorldRef _world;
  items::IdProvider _idProvider;
  core::EventManager _eventManager;
  battle::ServerEmptyGameMode _gameMode;
  std::optional<net::OperationChannel> _channel;
  battle::ServerShelterStateSystem* _stateSystem = nullptr;  // belongs to the world
  std::unique_ptr<engine::Scope> _scope;
  std::optional<int32_t> _requestedAiForPlayerId;
};

}  // namespace app
