#pragma once

#include "battle/rules/state/WeaponState.h"
#include "engine/base/Random.h"
#include "engine/entity/System.h"
#include "engine/log/Log.h"
#include "engine/scope/EntryPoints.h"
#include "items/attributes/AttributeData.h"
#include "items/weapons/WeaponAnimationSettingsData.h"

namespace engine {
class LayoutRegistry;
}
namespace items {
class Equipment;
}

// Items that characters can take into their hands are entities. A server makes one for each such item of an equipment,
// and clients get copies. Server and clients then add the components that follow from the item.
namespace battle {

class BattleSession;
class ISoundSystem;

void RegisterWeaponLayouts(engine::LayoutRegistry& layouts);
// Call it for every world that has characters.
void AddWeaponTemplates(engine::World& world);

// For servers: adds and removes weapons when a character's equipment changes. A character with empty hands takes the
// first weapon into its hands, except for bots, which choose for themselves.
class CharacterEquipmentUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterEquipmentUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void UpdateWeapons(engine::Entity character, const items::Equipment& equipment, const BattleSession& session);
  engine::Entity SpawnWeapon(engine::Entity character, items::Item& item, bool isActive, uint32_t randomSeed);

  engine::EntityQuery _characters;
  engine::Xorshift32 _random;
};

// For servers and clients: completes each new weapon once its owner exists, and adds it to the owner's WeaponsList. The
// weapon's model joins later, if the world has models: then it hangs on the owner's figure.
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
  void AttachVisual(engine::Entity weapon);
  void Remove(engine::Entity weapon);

  engine::Logger _logger = engine::Logger::Get("WeaponSpawnHandlerSystem");  // replaced by the logger of its world
  engine::EntityQuery _new;
  engine::EntityQuery _newVisuals;
  engine::EntityQuery _gone;
  ISoundSystem* _soundSystem = nullptr;  // null in worlds where nobody listens
  BattleSession* _battleSession = nullptr;
  const items::WeaponAnimationSettingsData* _animationSettings = nullptr;
  const items::IAttributeDataRepository* _attributes = nullptr;
};

}  // namespace battle
