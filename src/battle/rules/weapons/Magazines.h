#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/ItemTemplatesRepository.h"
#include "net/time/GameTime.h"

namespace core {
class EventManager;
}

// Cartridges are known twice: the magazine's item has them, and the weapon's entity, which alone fires and reloads.
// After each prediction these bring the two together.
namespace battle {

class BattleSession;

// Lists the cartridges of firearms anew when their magazines have changed, or what was loaded into them. Firing only
// lowers the count.
class WeaponMagazineUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(WeaponMagazineUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Update(engine::Entity weapon);

  engine::EntityQuery _weapons;
  BattleSession* _battleSession = nullptr;
  const items::IItemTemplatesRepository* _itemTemplates = nullptr;
};

// Has the items of magazines hold as many cartridges as their weapons.
class WeaponMagazineItemUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(WeaponMagazineItemUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _weapons;
  core::EventManager* _eventManager = nullptr;
};

// Servers: a magazine that somebody has put into an idle weapon by hand reloads it, and cartridges that were loaded or
// unloaded count.
class WeaponEquipmentUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(WeaponEquipmentUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void SwapMagazine(engine::Entity weapon, const items::Item* magazineItem, const net::GameTime& time) const;

  engine::EntityQuery _weapons;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
