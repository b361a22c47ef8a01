#pragma once

#include "core/values/UniqueId.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/equipment/EquipmentSlotType.h"
#include "net/time/GameTime.h"

namespace battle {

class BattleSession;

// Takes items of a character's equipment into its hands and puts them away; both take some time.
namespace CharacterHands {

// Takes the item in the slot into the hands. Does nothing if the item is there already, or the slot is empty.
void Change(engine::World& world, engine::Entity character, items::EquipmentSlotType slot, uint32_t tick);
// Puts away the item in the character's hands until TakeBack is called.
void TakeOff(engine::World& world, engine::Entity character, uint32_t tick);
void TakeBack(engine::World& world, engine::Entity character, uint32_t tick);

}  // namespace CharacterHands

// Carries out changes of the items in characters' hands, and passes this tick's control to the weapons in hand.
class CharacterUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void UpdateCurrentAction(engine::Entity character) const;
  // A stunned character stops its action.
  void UpdateStun(engine::Entity character, const net::GameTime& time) const;
  void EndRemoveEquipment(engine::Entity character, uint32_t tick) const;
  void UpdateWeaponControls(engine::Entity character) const;

  engine::EntityQuery _characters;
  BattleSession* _battleSession = nullptr;
};

}  // namespace battle
