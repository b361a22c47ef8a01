#pragma once

#include "battle/rules/weapons/WeaponState.h"
#include "engine/assets/AssetService.h"
#include "engine/entity/System.h"
#include "engine/scene/Template.h"
#include "engine/scope/EntryPoints.h"

namespace items {
class IItemsManager;
struct CaliberSettingsData;
}  // namespace items

namespace battle {

class BattleSounds;
class ISoundSystem;
class ObjectsPool;
class SoundEvent;
struct SoundOverrideParameters;

// Plays the sounds of weapons, for players and, on servers, for bots, and shows muzzle flashes on clients.
class WeaponFxSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(WeaponFxSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  // On weapons: the effects that were shown last.
  struct WeaponFxState {
    uint32_t LastFireTick = 0;
    uint32_t LastActionTick = 0;
    uint32_t LastStartFireTick = 0;  // of the last pull of the trigger without a cartridge
    Weapon::GripMode LastGripMode = Weapon::GripMode::Normal;
  };

  void OnCreate() override;
  void OnUpdate() override;
  void Show(engine::Entity weapon, const BattleSounds& sounds);
  void ShowMuzzleFlash(engine::Entity shooter);
  SoundOverrideParameters GetShotParameters(engine::Entity weapon) const;

  engine::EntityQuery _weapons;
  engine::AssetHandle<engine::Template> _sounds, _muzzleFlash;
  ISoundSystem* _soundSystem = nullptr;
  ObjectsPool* _objectsPool = nullptr;  // null on servers
  const items::IItemsManager* _itemsManager = nullptr;
  const items::CaliberSettingsData* _calibers = nullptr;
};

}  // namespace battle
