#pragma once

#include "battle/rules/weapons/WeaponState.h"
#include "engine/base/Random.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/attributes/AttributeData.h"
#include "items/weapons/WeaponAnimationSettingsData.h"

namespace engine {
class LayoutRegistry;
}
namespace items {
class Equipment;
}

// What characters can take into their hands are entities: a server makes one for each such item of an equipment, and
// clients get copies. Both sides then give it what its item is made of.
namespace battle {

class BattleSession;

void RegisterWeaponLayouts(engine::LayoutRegistry& layouts);
// For every world in which there are characters.
void AddWeaponTemplates(engine::World& world);

// Servers: the weapons of characters follow their equipment. Whoever had none takes the first one into his hands, but
// for bots, who choose for themselves.
class CharacterEquipmentUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterEquipmentUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void UpdateWeapons(engine::Entity character, const items::Equipment& equipment);
  engine::Entity SpawnWeapon(engine::Entity character, items::Item& item, bool isActive, uint32_t randomSeed);

  engine::EntityQuery _characters;
  engine::Xorshift32 _random;
};

// Both sides: makes new entities what their items are, once their owners are there, and lists them with these.
class WeaponSpawnHandlerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(WeaponSpawnHandlerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Complete(engine::Entity weapon, items::Item& item);
  void AddFirearm(engine::Entity weapon, const items::Item& item, const items::FirearmComponent& firearm);

  engine::EntityQuery _new;
  engine::EntityQuery _gone;
  BattleSession* _battleSession = nullptr;
  const items::WeaponAnimationSettingsData* _animationSettings = nullptr;
  const items::IAttributeDataRepository* _attributes = nullptr;
};

}  // namespace battle
