#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}
namespace engine {
class LayoutRegistry;
}

namespace battle {

class BattleSession;
struct CharacterSpawnRequest;

void RegisterCharacterLayouts(engine::LayoutRegistry& layouts);

// Singleton: what all characters of the world are made of.
struct CharacterTemplate {
  engine::Entity Entity;
};
// For every world in which there are characters.
void AddCharacterTemplate(engine::World& world);

// Servers: brings characters into the world.
class CharacterSpawnSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterSpawnSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Spawn(const CharacterSpawnRequest& request);

  engine::EntityQuery _requests;
};

// Both sides: gives each new character the item that it is, its settings and its capsule, as soon as it is known whose
// it is. From then on it has the IsCharacterTag.
class CharacterSpawnHandlerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterSpawnHandlerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Complete(engine::Entity character);

  engine::EntityQuery _newCharacters;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
