#pragma once

#include <functional>

#include "engine/scope/EntryPoints.h"
#include "net/session/HandshakeMessages.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class EventManager;
}

// Answer those remote calls of HandshakeMessages.h that need the session.
namespace battle {

class BattleSession;
class SceneManager;

// Sends the map to each new connection, once.
class MapInfoResponseServerSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(MapInfoResponseServerSystem)
  static void Place(engine::SystemPlace& p);

  // On a connection that has received the map.
  struct HandledTag {};

  // With null, as in the shelter, no map is sent.
  void SetSceneManager(const SceneManager* sceneManager) { _sceneManager = sceneManager; }

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _connections;
  const SceneManager* _sceneManager = nullptr;
};

// Gives players who are ready a character, a new one at a spawn point or the one that they had before, and begins to
// send them the world. Asks the world's game mode (GameModeAccessPoint) who may join. Several requests by a player in
// one update get one answer: otherwise the player would get several characters with the same items.
class ReadyForBattleRequestServerSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                                public engine::IInjectable {
 public:
  ENGINE_TYPE(ReadyForBattleRequestServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Handle(engine::Entity request, engine::Entity connection);
  net::ReadyForBattleResponse SpawnCharacter(engine::Entity connection, int32_t playerId);
  void TakeOverCharacter(engine::Entity connection, engine::Entity character);

  engine::EntityQuery _requests;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

// Passes the server's answer to the client's state that waits for it.
class ReadyForBattleResponseClientSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(ReadyForBattleResponseClientSystem)
  static void Place(engine::SystemPlace& p);

  using OnReadyForBattle = std::function<void(const net::ReadyForBattleResponse&)>;
  void SetOnReadyForBattleAction(OnReadyForBattle action) { _onReadyForBattle = std::move(action); }

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _responses;
  OnReadyForBattle _onReadyForBattle;
};

// For clients: removes the items of a player who has left the raid, since that player takes them along.
class EscapeFromBattleMessageHandleSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                                  public engine::IInjectable {
 public:
  ENGINE_TYPE(EscapeFromBattleMessageHandleSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _messages;
  BattleSession* _battleSession = nullptr;
};

}  // namespace battle
