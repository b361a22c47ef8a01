#pragma once

#include "engine/entity/System.h"
#include "engine/log/Log.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/ItemTemplatesRepository.h"
#include "net/time/GameTime.h"

namespace core {
class EventManager;
}

// Cartridges are stored twice: in the item of the magazine, and in the weapon's entity, which fires and reloads. After
// each prediction these systems make both equal.
namespace battle {

class BattleSession;

// Rebuilds the cartridge list of a firearm when its magazine was changed or reloaded. Shots only lower AmmoInClip, and
// don't change the list.
class WeaponMagazineUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(WeaponMagazineUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Update(engine::Entity weapon);

  engine::Logger _logger = engine::Logger::Get("WeaponMagazineUpdateSystem");  // replaced by the logger of its world
  engine::EntityQuery _weapons;
  BattleSession* _battleSession = nullptr;
  const items::IItemTemplatesRepository* _itemTemplates = nullptr;
};

// Sets the number of cartridges in magazine items to that of their weapons.
class WeaponMagazineItemUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(WeaponMagazineItemUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _weapons;
  const BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

// For servers: a magazine that the player puts into an idle weapon in the inventory reloads that weapon, and so do
// cartridges that are loaded or unloaded there.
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
