#pragma once

#include <vector>

#include "battle/stage/visuals/WeaponVisual.h"
#include "engine/entity/Worlds.h"

namespace engine {
class CommandBuffer;
}

namespace battle {

// Belongs on the root of a weapon's model: the effects of the weapon. Each may be missing.
class WeaponVfx final : public engine::Component, public IWeaponVisualPart {
 public:
  ENGINE_TYPE(WeaponVfx)

  // Replaces the effect when the weapon has an item of this template, such as a muzzle device or a cartridge.
  struct OverrideTemplate {
    ENGINE_RECORD(OverrideTemplate)
    core::UniqueId ItemTemplateId;
    engine::AssetRef<engine::Template> VfxTemplate;
  };
  // The barrel smokes some time after the last shot.
  struct SmokeFx {
    ENGINE_RECORD(SmokeFx)
    engine::AssetRef<engine::Template> VfxTemplate;
    std::vector<OverrideTemplate> VfxTemplateFromItem;  // by muzzle device
    uint32_t SmokeDelayInTick = 60;
    int32_t MinSmokeToSpawn = 1;
    int32_t MaxSmokeToSpawn = 3;  // the number of instances is below this one
  };
  struct MuzzleFlashFx {
    ENGINE_RECORD(MuzzleFlashFx)
    engine::AssetRef<engine::Template> VfxTemplate;
  };
  // Shots throw an empty case out. It is an entity, which physics moves. Ranges have a minimum and a maximum.
  struct AmmoShellFx {
    ENGINE_RECORD(AmmoShellFx)
    engine::AssetRef<engine::Template> ShellTemplate;
    std::vector<OverrideTemplate> ShellTemplateFromItem;  // by cartridge
    engine::Ref<engine::Transform> SpawnPoint;
    engine::Vec3 ImpulseDirection{1, 0, -1};    // this and the next two are in the space of SpawnPoint
    engine::Vec2 ImpulseForceRange{1, 1.7f};    // metres a second
    engine::Vec3 ImpulsePoint;                  // from the centre of the case; farther away, it spins faster
    engine::Vec2 ImpulseAngleDeviation{-5, 5};  // degrees about the up axis
    engine::Vec2 AngularImpulseMultiplayerRange{1, 1};
    bool ShellSpawnFromAnimation = false;  // a clip of the weapon decides when, by OnShellSpawn
  };

  SmokeFx SmokeEffect;
  MuzzleFlashFx MuzzleFlash;
  AmmoShellFx AmmoShell;

  // These return null when there is no effect.
  const engine::SceneObject* GetMuzzleFlashVfxTemplate() const;
  const engine::SceneObject* GetSmokeVfxTemplate(const core::UniqueId& muzzleDeviceTemplateId) const;
  int32_t SmokeToSpawn() const;  // a random number

  bool CanSpawnMuzzleFlash() const { return _visualFxLodGroup < VisualFxLodGroup::Culled; }
  bool CanSpawnSmoke() const { return _visualFxLodGroup == VisualFxLodGroup::LodZero; }
  bool CanSpawnShell() const { return _visualFxLodGroup == VisualFxLodGroup::LodZero; }
  void SetVisualFxLodGroup(VisualFxLodGroup value) override { _visualFxLodGroup = value; }

  // The template of the cases from now on.
  void SetAmmoShellEntityTemplate(engine::Entity entityTemplate, const engine::World& world);
  void SpawnAmmoShell(engine::CommandBuffer& commands);
  void OnShellSpawn();  // called by clips

  void OnModulesChanged() override;

 private:
  void CreateAmmoShell(engine::CommandBuffer& commands) const;

  engine::AssetRef<engine::Template> _muzzleFlashVfxFromModuleTemplate;
  VisualFxLodGroup _visualFxLodGroup = VisualFxLodGroup::LodZero;
  engine::WorldRef _world;
  engine::Entity _ammoShellTemplate;
  bool _isShellPending = false;  // waits for OnShellSpawn
};

// Belongs on the model of a module that changes the muzzle flash.
class ModuleMuzzleFlashFx final : public engine::Component {
 public:
  ENGINE_TYPE(ModuleMuzzleFlashFx)
  engine::AssetRef<engine::Template> VfxTemplate;
};

}  // namespace battle
