/*
 * Gathers the attach points of a weapon with its modules, and shows or hides parts of the model by
 * how it is aimed and what is installed. OnModulesLoaded runs on creation and again whenever
 * assets have loaded. Override modes come from aiming and from the list of modules;
 * UpdateVisualOverrideMode joins them, and RefreshVisualModeGroups applies the result to the
 * objects. The first doesn't call the second, so a change that must show at once needs both, in
 * that order. A module's component hands in its groups and mode when enabled and takes them back
 * when disabled.
 */
#include "battle/stage/visuals/WeaponVisual.h"

#include <algorithm>

#include "battle/stage/visuals/SightVisual.h"
#include "battle/stage/visuals/WeaponAttachPoints.h"
#include "engine/scene/Project.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Ref;
using engine::SceneObject;
using engine::Transform;
using engine::Vec3;

void Describe(engine::TypeBuilder<WeaponSide>& t) {
  t.Value("Right", WeaponSide::Right).Value("Left", WeaponSide::Left);
}

void Describe(engine::TypeBuilder<VisualOverrideMode>& t) {
  using enum VisualOverrideMode;
  t.Value("Default", Default).Value("AdsOverride", AdsOverride);
  t.Value("FrontSightOverride", FrontSightOverride).Value("RearSightOverride", RearSightOverride);
}

void VisualModeGroup::Describe(engine::TypeBuilder<VisualModeGroup>& t) {
  t.Field("VisualOverrideMask", &VisualModeGroup::VisualOverrideMask);
  t.Field("VisibleObjects", &VisualModeGroup::VisibleObjects);
  t.Field("InvisibleObjects", &VisualModeGroup::InvisibleObjects);
}

void WeaponVisual::Describe(engine::TypeBuilder<WeaponVisual>& t) {
  t.Base<ItemVisualController>();
  t.Field("_visualModeGroups", &WeaponVisual::_visualModeGroups);
}

void WeaponVisual::OnCreate() {
  ItemVisualController::OnCreate();
  // The picture in a scope keeps its own layer when the weapon's layer changes.
  ExcludeFromLayerOverride(Object().Layer(), engine::FindLayer("AdsSniperScope"));
  // Handles the modules that are already there; the subscription below handles those that load
  // later.
  OnModulesLoaded();
  OnAssetsLoaded.Add(this, [this] { OnModulesLoaded(); });
}

void WeaponVisual::OnModulesLoaded() {
  CollectPoints();
  _sightVisual = Object().FindBelow<SightVisual>(engine::Search::Active);
  RefreshVisualModeGroups();
  // The parts are told last, because the refresh may switch objects on or off, and WeaponVfx looks
  // for active modules only.
  for (IWeaponVisualPart* part : Object().FindAll<IWeaponVisualPart>()) part->OnModulesChanged();
}

void WeaponVisual::CollectPoints() {
  _bulletSpawnPoint = _muzzleFlashSpawnPoint = _smokeSpawnPoint = _sightCameraPoint = _tacticalHandleIKPoint = nullptr;
  // A later component wins, but only for the points it has. If the weapon sets flash and smoke
  // points and a muzzle device found after it sets just a flash point, the flash moves to the
  // device and the smoke stays.
  for (const WeaponAttachPoints* points : Object().FindAllBelow<WeaponAttachPoints>()) {
    const auto take = [](Ref<Transform>& point, const Ref<Transform>& other) {
      if (other) point = other;
    };
    take(_bulletSpawnPoint, points->BulletSpawnPoint);
    take(_muzzleFlashSpawnPoint, points->MuzzleFlashSpawnPoint);
    take(_smokeSpawnPoint, points->SmokeSpawnPoint);
    take(_sightCameraPoint, points->SightCameraPoint);
    take(_weaponHoldingPoint, points->WeaponHoldingPoint);
    take(_tacticalHandleIKPoint, points->TacticalHandleIKPoint);
  }
}

void WeaponVisual::SetVisualFxLodGroup(VisualFxLodGroup visualFxLodGroup) {
  // The parts are looked up on each call, so there is no list to keep in step with the components.
  for (IWeaponVisualPart* part : Object().FindAll<IWeaponVisualPart>()) part->SetVisualFxLodGroup(visualFxLodGroup);
}

// --- Aiming

bool WeaponVisual::SetGripMode(WeaponGripMode gripMode) {
  // The mode is empty before the first call, so that call always counts as a change.
  if (_currentGripMode == gripMode) return false;
  _currentGripMode = gripMode;
  // The new mode is recorded and reported even when the looks stay as they are. Set the flag
  // before the grip mode: a repeated mode returns above and never gets here.
  if (!EnableSightVisualChange) return true;
  const bool isAimedDownSight = gripMode == WeaponGripMode::AimDownSight;
  if (SightVisual* sight = _sightVisual.Get())
    sight->SetMode(isAimedDownSight ? SightVisual::Mode::Ads : SightVisual::Mode::Normal);
  // Going from one grip to another without aiming in either leaves the groups alone; only starting
  // or ending to aim changes their mode.
  if (isAimedDownSight != _lastAdsVisualMode) {
    _lastAdsVisualMode = isAimedDownSight;
    UpdateVisualOverrideMode();
    RefreshVisualModeGroups();
  }
  return true;
}

// A call that comes after the weapon was lowered is ignored. The next change of grip mode takes
// the sight out of this mode again.
void WeaponVisual::OnAdsSniperScopeEnabled() {
  SightVisual* sight = _sightVisual.Get();
  if (sight && EnableSightVisualChange && _currentGripMode == WeaponGripMode::AimDownSight)
    sight->SetMode(SightVisual::Mode::AdsSniperScope);
}

// --- Parts that modules show or hide

void WeaponVisual::SetVisualOverrideMode(VisualOverrideMode mode, SceneObject& owner) {
  // Keeps one entry for each module, so a second call replaces its mode instead of adding to it.
  std::erase_if(_visualOverrideModes, [&](const ModuleMode& known) { return known.Module.Get() == &owner; });
  _visualOverrideModes.push_back({&owner, mode});
  UpdateVisualOverrideMode();
}

void WeaponVisual::ClearVisualOverrideMode(SceneObject& owner) {
  std::erase_if(_visualOverrideModes, [&](const ModuleMode& known) { return known.Module.Get() == &owner; });
  UpdateVisualOverrideMode();
}

// Joins the flags anew instead of switching single ones off, since two modules may ask for the
// same one: when one of them goes, the other still holds it. Aiming (1) with a module's
// FrontSightOverride (2) gives 3.
void WeaponVisual::UpdateVisualOverrideMode() {
  _currentVisualOverrideMode = _lastAdsVisualMode ? VisualOverrideMode::AdsOverride : VisualOverrideMode::Default;
  for (const ModuleMode& module : _visualOverrideModes)
    _currentVisualOverrideMode = _currentVisualOverrideMode | module.Mode;
}

void WeaponVisual::AddVisualModeGroups(const std::vector<VisualModeGroup>& groups) {
  _visualModeGroups.insert(_visualModeGroups.end(), groups.begin(), groups.end());
  RefreshVisualModeGroups();
}

void WeaponVisual::RemoveVisualModeGroups(const std::vector<VisualModeGroup>& groups) {
  for (const VisualModeGroup& group : groups) {
    // Groups are matched by value, mask and objects alike. Each group passed in removes one match,
    // so of two equal entries one remains, and a group that isn't known is skipped.
    const auto found = std::ranges::find(_visualModeGroups, group);
    if (found != _visualModeGroups.end()) _visualModeGroups.erase(found);
  }
  RefreshVisualModeGroups();
}

void WeaponVisual::RefreshVisualModeGroups() const {
  for (const VisualModeGroup& group : _visualModeGroups) {
    // All flags of the mask must be set: a mask of 3 is off at mode 2 and on at mode 7. A mask of
    // Default would match anything, so the first test keeps such a group off until some mode is
    // set.
    const bool isOn = _currentVisualOverrideMode != VisualOverrideMode::Default &&
                      (group.VisualOverrideMask & _currentVisualOverrideMode) == group.VisualOverrideMask;
    // Hiding comes before showing, so an object in both lists follows VisibleObjects. If groups
    // share an object, the last group decides.
    for (const Ref<SceneObject>& object : group.InvisibleObjects)
      if (object) object->SetActive(!isOn);
    for (const Ref<SceneObject>& object : group.VisibleObjects)
      if (object) object->SetActive(isOn);
  }
}

// --- Points of the weapon

Vec3 WeaponVisual::GetLocalPoint(const Ref<Transform>& point) const {
  return point ? GetTransform().ToLocal(point->Position()) : Vec3();
}
Vec3 WeaponVisual::GetWeaponHoldingLocalPoint() const {
  // Negated, because the model has to move the opposite way: a holding point at (0, 0.05, 0.1)
  // gives (0, -0.05, -0.1).
  return -GetLocalPoint(_weaponHoldingPoint);
}
Vec3 WeaponVisual::GetSightAttachLocalPoint() const {
  // Adding the negated holding point subtracts it: a sight at (0, 0.15, 0.3) and a holding point
  // at (0, 0.05, 0.1) give (0, 0.1, 0.2).
  return _sightCameraPoint ? GetLocalPoint(_sightCameraPoint) + GetWeaponHoldingLocalPoint() : Vec3();
}
Vec3 WeaponVisual::GetBulletSpawnLocalPoint() const {
  // Without the test, a missing point would yield the negated holding point instead of zero.
  return _bulletSpawnPoint ? GetLocalPoint(_bulletSpawnPoint) + GetWeaponHoldingLocalPoint() : Vec3();
}

// --- WeaponModuleVisualRepresentation

void WeaponModuleVisualRepresentation::Describe(engine::TypeBuilder<WeaponModuleVisualRepresentation>& t) {
  t.Base<engine::Component>();
  t.Field("_visualModeGroups", &WeaponModuleVisualRepresentation::_visualModeGroups);
  t.Field("_visualModeAddon", &WeaponModuleVisualRepresentation::_visualModeAddon);
}

void WeaponModuleVisualRepresentation::OnEnable() {
  // Already registered: adding the groups again would leave duplicates. If no weapon is found, the
  // reference stays null and the next enabling tries again.
  if (_weaponVisual) return;
  WeaponVisual* weapon = Object().FindAbove<WeaponVisual>();
  if (!weapon) return;
  _weaponVisual = weapon;
  weapon->AddVisualModeGroups(_visualModeGroups);
  weapon->SetVisualOverrideMode(_visualModeAddon, Object());
}

void WeaponModuleVisualRepresentation::OnDisable() {
  WeaponVisual* weapon = _weaponVisual.Get();
  // Forgotten even if the weapon is gone, so that the module can register with another one later.
  _weaponVisual = nullptr;
  if (!weapon) return;
  // The mode goes first, because only RemoveVisualModeGroups refreshes. The other way round, the
  // remaining groups would still follow this module's mode.
  weapon->ClearVisualOverrideMode(Object());
  weapon->RemoveVisualModeGroups(_visualModeGroups);
}

}  // namespace battle
