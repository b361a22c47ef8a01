#pragma once

#include "battle/rules/state/CharacterState.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace items {
class Equipment;
struct InteractionSettingsData;
}  // namespace items

namespace battle {

class BattleSession;
struct IBattleSessionConfiguration;

// Turns characters that have died into dead bodies.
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
  // The server's weapons fall a moment later than those of the clients, whose models end with the weapons in the hands.
  void UpdateHeldWeapons();
  // Some weapons slip out of the hands: on the server and on each client, with the model that was in the hands.
  void DropEquippedWeaponOnDeath(engine::Entity character, int32_t playerId);
  // The helmet of a head that was cut off. For servers.
  void DropArmorItemsOnDeath(engine::Entity character, int32_t playerId, const items::Equipment& equipment);
  void RestoreBodyPartsCharacteristics(engine::Entity character) const;
  // Keeps the dead body as an item, which shows the character's figure once the character is gone.
  void LeaveBodyBehind(engine::Entity character);
  // Allows players to search the bodies that no ragdoll moves.
  void UpdateBodyLootingEnable();

  engine::EntityQuery _dead, _holding, _bodies;
  BattleSession* _battleSession = nullptr;
  const IBattleSessionConfiguration* _configuration = nullptr;
  const items::InteractionSettingsData* _interactionSettings = nullptr;
};

// For clients: keeps dead bodies where the characters died, whatever position the server sends.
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
