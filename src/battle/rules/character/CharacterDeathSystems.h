#pragma once

#include "battle/rules/character/CharacterState.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace items {
class Equipment;
struct InteractionSettingsData;
}  // namespace items

namespace battle {

class BattleSession;
struct IBattleSessionConfiguration;

// Makes a dead body of whoever has died.
class CharacterDeathHandleSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                         public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterDeathHandleSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  struct HandledTag {};

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Handle(engine::Entity character);
  // Weapons that slip out of the hands, and the helmet of a head that is off.
  void DropItemsOnDeath(engine::Entity character, int32_t playerId, const items::Equipment& equipment);
  void RestoreBodyPartsCharacteristics(engine::Entity character) const;
  // The body lies on as an item, which looks like the character as soon as that is gone.
  void LeaveBodyBehind(engine::Entity character);
  // Of those whom no ragdoll takes over.
  void UpdateBodyLootingEnable();

  engine::EntityQuery _dead, _bodies;
  BattleSession* _battleSession = nullptr;
  const IBattleSessionConfiguration* _configuration = nullptr;
  const items::InteractionSettingsData* _interactionSettings = nullptr;
};

// On clients bodies stay where they have died, whatever else is heard of them.
class CharacterDeathUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterDeathUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _dead;
};

}  // namespace battle
