#pragma once

#include "core/values/UniqueId.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/equipment/EquipmentSlotType.h"
#include "net/time/GameTime.h"

namespace battle {

class BattleSession;

// Takes things into a character's hands and puts them away, which takes its time. Items are those of its equipment.
namespace CharacterHands {

// What is in that slot comes next; if it is in the hands already, nothing. An empty slot changes nothing.
void Change(engine::World& world, engine::Entity character, items::EquipmentSlotType slot, uint32_t tick);
// Puts the item away until the character is done with what it does meanwhile: TakeBack.
void TakeOff(engine::World& world, engine::Entity character, uint32_t tick);
void TakeBack(engine::World& world, engine::Entity character, uint32_t tick);

}  // namespace CharacterHands

// Has characters change what they hold, and tells the weapons in their hands what to do in this tick.
class CharacterUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void UpdateCurrentAction(engine::Entity character) const;
  // Who is stunned drops what he is doing.
  void UpdateStun(engine::Entity character, const net::GameTime& time) const;
  void EndRemoveEquipment(engine::Entity character, uint32_t tick) const;
  void UpdateWeaponControls(engine::Entity character) const;

  engine::EntityQuery _characters;
  BattleSession* _battleSession = nullptr;
};

}  // namespace battle
