#pragma once

#include <functional>

#include "engine/scope/EntryPoints.h"
#include "net/session/HandshakeMessages.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class EventManager;
}

// The answers to the remote calls of HandshakeMessages.h that know the session.
namespace battle {

class BattleSession;
class SceneManager;

// Tells everybody who connects the map, once.
class MapInfoResponseServerSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(MapInfoResponseServerSystem)
  static void Place(engine::SystemPlace& p);

  // On a connection that has been told.
  struct HandledTag {};

  // Null, as in the shelter: nobody is told.
  void SetSceneManager(const SceneManager* sceneManager) { _sceneManager = sceneManager; }

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _connections;
  const SceneManager* _sceneManager = nullptr;
};

// Gives players who are ready their character: a new one where they spawn, or the one that they had. From then on they
// receive the world. Asks the game mode that the world's GameModeAccessPoint names. Who says it several times in one
// update is answered once: else he would get as many characters, all with the same things.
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

// Hands the answer to the state of the client that waits for it.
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

// On clients: a player who has left takes his things along.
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
