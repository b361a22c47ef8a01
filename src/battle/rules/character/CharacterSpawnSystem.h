#pragma once

#include <memory>

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}
namespace engine {
class LayoutRegistry;
}
namespace items {
class Item;
}

namespace battle {

class BattleSession;
struct CharacterBase;
struct CharacterSpawnRequest;

void RegisterCharacterLayouts(engine::LayoutRegistry& layouts);

// Singleton: the entity from which all characters of the world are copied.
struct CharacterTemplate {
  engine::Entity Entity;
};
// Call it for every world that has characters.
void AddCharacterTemplate(engine::World& world);

// For servers: carries out each CharacterSpawnRequest.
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

// For servers and clients: gives each new character its item, its settings and its capsule, as soon as its player is
// known. Then adds the IsCharacterTag.
class CharacterSpawnHandlerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterSpawnHandlerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void InitializeEquipment(engine::Entity character);
  void Complete(engine::Entity character);
  // Null when there is no such item, or when it is no character.
  std::shared_ptr<items::Item> FindOrCreateItem(CharacterBase& base) const;
  void JoinSession(engine::Entity character, const std::shared_ptr<items::Item>& item);
  void AddMiracles(engine::Entity character);
  void AddAttributes(engine::Entity character, const items::Item& item);
  void AddBody(engine::Entity character, const items::Item& item);
  // For characters whose death wasn't seen here.
  void LayDown(engine::Entity character, uint32_t deathTick);

  engine::EntityQuery _newCharacters;
  engine::EntityQuery _withoutEquipment;
  engine::EntityQuery _alive;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
