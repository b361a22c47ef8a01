#pragma once

#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class EventManager;
}

// What answers the requests for spawn points and characters until the game has its own rules for them.
namespace battle {

class BattleSession;
struct CharacterSpawnRequest;

// Everybody comes into the world at its centre.
class BareSpawnPointSystem final : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint> {
 public:
  ENGINE_TYPE(BareSpawnPointSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _requests;
};

// A character is a place that belongs to a player: it can be found, but neither seen nor moved.
class BareCharacterSpawnSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(BareCharacterSpawnSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void LinkItems(engine::Entity character, const CharacterSpawnRequest& wish);

  engine::EntityQuery _requests;
  engine::EntityQuery _despawns;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
