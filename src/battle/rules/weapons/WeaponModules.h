#pragma once

#include "core/values/UniqueId.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}  // namespace core
namespace items {
class Item;
}

namespace battle {

class BattleSession;

namespace WeaponUtils {

// The magazine in the weapon; null when there is none.
items::Item* FindMagazine(const items::Item& weapon);
// Applies sights and grips to how the weapon is held and aimed. Of several modules of a kind the last one counts.
void ApplyModules(engine::World& world, engine::Entity weapon, const items::Item& item);

}  // namespace WeaponUtils

// On weapons whose modules have changed.
struct WeaponItemUpdatedTag {};
// On weapons whose model loads the changed modules.
struct WeaponVisualUpdatedTag {};

// Added once the model shows the changed modules. The weapon's effects remove it.
struct WeaponModulesChangedEvent {
  core::UniqueId MuzzlePluginTemplateId;  // the module at the muzzle; empty for none
  core::UniqueId SilencerTemplateId;
};

// Handles changes of weapons' modules: the modules count at once, their models appear when they are loaded. Weapon
// attributes follow the tick that this system writes to WeaponTypeInfo.
class WeaponSlotsUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(WeaponSlotsUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void HandleContainerChanged(const core::UniqueId& containerItemId);
  void ShowModules(engine::Entity weapon);
  void TakePointsFromVisual(engine::Entity weapon);

  engine::EntityQuery _weapons;
  engine::EntityQuery _changed;
  engine::EntityQuery _changedVisuals;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
