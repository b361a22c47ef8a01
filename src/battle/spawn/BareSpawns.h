#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}

namespace battle {

class BattleSession;
struct CharacterSpawnRequest;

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
