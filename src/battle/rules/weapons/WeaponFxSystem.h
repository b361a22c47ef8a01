#pragma once

#include <vector>

#include "battle/rules/projectiles/ProjectileFxSystem.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/weapons/AmmoShellEntitiesCache.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace items {
class Item;
struct CaliberSettingsData;
}  // namespace items

namespace battle {

class WeaponSfx;
class WeaponVfx;

// Singleton.
struct WeaponFxResources {
  battle::ObjectsPool* ObjectsPool = nullptr;  // null where nothing is shown
  battle::AmmoShellEntitiesCache AmmoShellEntitiesCache;
  battle::FxSystemMode FxSystemMode = battle::FxSystemMode::Normal;
};

// On weapons: what was shown last. Ticks are those of WeaponInterpolatedState and WeaponPredictedState.
struct WeaponFxState {
  core::UniqueId LastMuzzlePluginTemplateId;  // the muzzle device; empty for none
  core::UniqueId LastSilencerTemplateId;
  core::UniqueId LastCartridgeTemplateId;
  uint32_t LastFireTick = 0;
  uint32_t LastActionTick = 0;
  uint32_t LastStartFireTick = 0;  // of the last pull of the trigger without a cartridge
  uint32_t LastEndFireTick = 0;    // of the last shot, or of the smoke that followed it
  uint32_t EndFireTickDelay = 0;   // from the last shot to the smoke
  Weapon::GripMode LastGripMode = Weapon::GripMode::Normal;
  std::vector<engine::Ref<engine::SceneObject>> Smoke;  // of the last shot
};

// Prepares the effects of each weapon whose model has come.
class WeaponFxInitSystem final : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint>,
                                 public engine::IInjectable {
 public:
  ENGINE_TYPE(WeaponFxInitSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void SetUpShotSound(const items::Item& item, WeaponSfx& sounds) const;
  void PrepareEffects(const items::Item& item, WeaponVfx& effects);

  engine::EntityQuery _weapons;
  const items::CaliberSettingsData* _calibers = nullptr;
};

// Shows what weapons do, and plays their sounds: for players, and on servers for bots. Each shot, charge or phase of a
// reload has its effects once, also when a client predicts it again.
class WeaponFxSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(WeaponFxSystem)
  static void Place(engine::SystemPlace& p);

 private:
  // A weapon and the components of its model, which may be missing.
  struct Shown;

  void OnCreate() override;
  void OnUpdate() override;
  void UpdateCartridge(const Shown& weapon) const;
  void UpdateModules(const Shown& weapon) const;
  void UpdateShot(const Shown& weapon) const;
  void UpdateActions(const Shown& weapon) const;
  void UpdateGripMode(const Shown& weapon) const;
  void UpdateSmoke(const Shown& weapon, uint32_t tick) const;

  engine::EntityQuery _weapons;
};

}  // namespace battle
