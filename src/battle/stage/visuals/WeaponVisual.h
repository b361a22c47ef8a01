#pragma once

#include <optional>
#include <vector>

#include "battle/stage/effects/VisualFxLodGroup.h"
#include "battle/stage/visuals/ItemVisualController.h"
#include "battle/stage/visuals/WeaponModes.h"
#include "engine/base/Flags.h"
#include "engine/math/Types.h"

namespace battle {

class SightVisual;

// What parts of a weapon's model give way to. Flags.
enum class VisualOverrideMode : uint8_t {
  Default = 0,
  AdsOverride = 1,  // somebody looks through the sight
  FrontSightOverride = 2,
  RearSightOverride = 4
};
void Describe(engine::TypeBuilder<VisualOverrideMode>& t);
ENGINE_FLAGS(VisualOverrideMode);

// Objects of a model that appear and disappear together.
struct VisualModeGroup {
  ENGINE_RECORD(VisualModeGroup)
  VisualOverrideMode VisualOverrideMask = VisualOverrideMode::Default;  // on while all of these are set
  std::vector<engine::Ref<engine::SceneObject>> VisibleObjects;         // shown while the group is on
  std::vector<engine::Ref<engine::SceneObject>> InvisibleObjects;       // hidden while the group is on

  friend bool operator==(const VisualModeGroup&, const VisualModeGroup&) = default;
};

// For components beside a WeaponVisual whose work depends on the installed modules, or on the distance.
class IWeaponVisualPart {
 public:
  ENGINE_INTERFACE(IWeaponVisualPart)
  virtual void OnModulesChanged() = 0;  // called also for a new model
  virtual void SetVisualFxLodGroup(VisualFxLodGroup) {}
};

// Belongs on the root of a weapon's model: knows the points of the weapon with all its modules, and shows how it is
// aimed.
class WeaponVisual final : public ItemVisualController {
 public:
  ENGINE_TYPE(WeaponVisual)

  // Returns false if the mode is the same as before.
  bool SetGripMode(WeaponGripMode gripMode);
  // Shows the magnified picture of the scope while somebody looks through it.
  void OnAdsSniperScopeEnabled();
  // Whether the grip mode changes the looks of the sight: for the weapon of the player who watches.
  bool EnableSightVisualChange = false;

  void SetVisualFxLodGroup(VisualFxLodGroup visualFxLodGroup);

  // What a module replaces, and the objects that follow. Groups follow changed modes at their next refresh: when groups
  // are added or removed, modules have loaded, or the sight is used.
  void SetVisualOverrideMode(VisualOverrideMode mode, engine::SceneObject& owner);
  void ClearVisualOverrideMode(engine::SceneObject& owner);
  void AddVisualModeGroups(const std::vector<VisualModeGroup>& groups);
  void RemoveVisualModeGroups(const std::vector<VisualModeGroup>& groups);

  // The local position that brings the holding point to the parent's origin.
  engine::Vec3 GetWeaponHoldingLocalPoint() const;
  // In the model's space, relative to the holding point. Zero without such a point.
  engine::Vec3 GetSightAttachLocalPoint() const;
  engine::Vec3 GetBulletSpawnLocalPoint() const;

  // Null without such a point.
  engine::Transform* BulletSpawnPoint() const { return _bulletSpawnPoint.Get(); }
  engine::Transform* MuzzleFlashSpawnPoint() const { return _muzzleFlashSpawnPoint.Get(); }
  engine::Transform* SmokeSpawnPoint() const { return _smokeSpawnPoint.Get(); }
  engine::Transform* SightCameraPoint() const { return _sightCameraPoint.Get(); }
  engine::Transform* TacticalHandleIKPoint() const { return _tacticalHandleIKPoint.Get(); }

  void OnCreate() override;

 private:
  // The modes that an installed module asks for.
  struct ModuleMode {
    engine::Ref<engine::SceneObject> Module;
    VisualOverrideMode Mode = VisualOverrideMode::Default;
  };

  void OnModulesLoaded();
  void CollectPoints();
  void UpdateVisualOverrideMode();
  void RefreshVisualModeGroups() const;
  engine::Vec3 GetLocalPoint(const engine::Ref<engine::Transform>& point) const;

  std::vector<VisualModeGroup> _visualModeGroups;  // of the model and its modules
  std::vector<ModuleMode> _visualOverrideModes;
  VisualOverrideMode _currentVisualOverrideMode = VisualOverrideMode::Default;
  std::optional<WeaponGripMode> _currentGripMode;
  bool _lastAdsVisualMode = false;
  engine::Ref<SightVisual> _sightVisual;
  engine::Ref<engine::Transform> _bulletSpawnPoint;
  engine::Ref<engine::Transform> _muzzleFlashSpawnPoint;
  engine::Ref<engine::Transform> _smokeSpawnPoint;
  engine::Ref<engine::Transform> _weaponHoldingPoint;
  engine::Ref<engine::Transform> _sightCameraPoint;
  engine::Ref<engine::Transform> _tacticalHandleIKPoint;
};

// Belongs on the model of a module that replaces parts of its weapon, such as the iron sight.
class WeaponModuleVisualRepresentation final : public engine::Component {
 public:
  ENGINE_TYPE(WeaponModuleVisualRepresentation)
  void OnEnable() override;
  void OnDisable() override;

 private:
  std::vector<VisualModeGroup> _visualModeGroups;
  VisualOverrideMode _visualModeAddon = VisualOverrideMode::Default;
  engine::Ref<WeaponVisual> _weaponVisual;  // on which the module is installed
};

}  // namespace battle
