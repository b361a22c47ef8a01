/*
 * Runs the scene behind the global map screen: armed figures at fixed points, their animation, the
 * camera and the light, and the data the screen asks for. Initialize connects the map manager, the
 * camera and the screen, then starts Load, which creates the figures one by one before the screen
 * reads them. Points, units and descriptions share one index, so units have to be created in the
 * order of the points. OnUpdate already animates figures while Load is still running. Shutdown
 * ends the loading before it takes the figures apart.
 */
#include "ui/globalmap/GlobalMapFakeManager.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "battle/client/home/GlobalMapManager.h"
#include "battle/client/localization/LocalizedTexts.h"
#include "battle/stage/camera/CameraManager.h"
#include "battle/stage/scene/AssetLoadUtils.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "battle/stage/visuals/ItemVisualController.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "core/random/RandomUtils.h"
#include "engine/anim/Animator.h"
#include "engine/base/Error.h"
#include "engine/bridge/SceneColliders.h"
#include "engine/process/FrameClock.h"
#include "engine/render/Camera.h"
#include "engine/scope/Scope.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/FirearmComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/model/BaseComponent.h"
#include "ui/framework/style/Switchers.h"
#include "ui/globalmap/TopDownCameraControl.h"

namespace ui {

using engine::PresentationRandom;
using engine::Task;

void GlobalMapFakeManager::Describe(engine::TypeBuilder<GlobalMapFakeManager>& t) {
  t.Base<engine::Component>().Implements<engine::IInjectable>().Mark(engine::Steps::kUpdate);
  t.Field("_camera", &GlobalMapFakeManager::_camera);
  t.Field("_light", &GlobalMapFakeManager::_light);
  t.Field("_locationsRoot", &GlobalMapFakeManager::_locationsRoot);
  t.Field("_unitTemplate", &GlobalMapFakeManager::_unitTemplate);
  t.Field("_unitPoints", &GlobalMapFakeManager::_unitPoints);
  t.Field("_cameraBounds", &GlobalMapFakeManager::_cameraBounds);
  t.Field("_autoDisableOnStart", &GlobalMapFakeManager::_autoDisableOnStart);
}

void GlobalMapFakeManager::InjectFrom(engine::Scope& scope) {
  scope.Get(_cameraManager, _globalMapManager);
  // The parameter ids have to exist before the first call of UpdateAnimator.
  _animatorParameterIds.Init();
}

void GlobalMapFakeManager::Initialize() {
  // The task also serves as the mark of an initialized map. Shutdown clears it, after which
  // Initialize may be called again.
  if (_initializationTask) throw engine::InvalidOperation("The global map is initialized already");
  GlobalMapFakeController& screen = *_globalMapUiController;
  // The callbacks refer to the screen itself, so it has to exist for as long as the map manager
  // may call them.
  _globalMapManager->InitializeFrom(
      {.ShowNotEnoughUnitsMessage = [&screen] { screen.ShowNotEnoughUnitsMessage(); },
       .UpdateUnitsCount = [&screen] { screen.UpdateUnitsCount(); },
       .UpdateAllLocationInformation = [&screen] { screen.UpdateAllLocationInformation(); }});
  _cameraManager->SetGlobalMapCamera(*_camera);
  // Both defaults are read before the camera is changed. FitCamera calculates from the stored
  // angle, not from its own last result, so repeated calls don't widen the view further.
  _cameraDefaultPosition = _camera->GetTransform().Position();
  _cameraDefaultFieldOfView = _camera->FieldOfView();
  const engine::BoxCollider& bounds = *_cameraBounds;
  // Rotation and scale aren't considered, so the collider should have neither. A centre of (0, 0,
  // 0) and a size of (10, 4, 6) give the corners (-5, -2, -3) and (5, 2, 3).
  const engine::Vec3 center = bounds.GetTransform().Position() + bounds.Center();
  screen.GetTopDownCameraControl().SetCameraBounds({center - bounds.Size() * 0.5f, center + bounds.Size() * 0.5f});
  screen.GetTopDownCameraControl().SetCamera(_camera.Get());
  _initializationTask = Load();
}

Task<> GlobalMapFakeManager::Load() {
  co_await _globalMapManager->InitializeData();
  // Waits for each unit before the next, because CreateUnit appends to the lists and expects its
  // index to be the new last place. The screen comes afterwards, as it reads the description of
  // each figure.
  for (size_t i = 0; i < _unitPoints.size(); ++i) co_await CreateUnit(i);
  _globalMapUiController->InitializeFrom(*this);
  if (_autoDisableOnStart) SetVisible(false);
  co_await _globalMapManager->InitializeMissions();
}

void GlobalMapFakeManager::Shutdown() {
  if (!_initializationTask) return;
  // Has to come first, so that a Load still in progress doesn't add units or weapons to the lists
  // being emptied.
  EndTasks();
  _initializationTask = {};
  if (IsVisible()) SetVisible(false);
  for (Unit& unit : _units) {
    // Weapons are taken from the hands and released while the figure still exists, because the
    // controller that holds them is part of it.
    auto* hands = unit.Figure ? unit.Figure->FindBelow<battle::WeaponAttachController>() : nullptr;
    for (auto& weapon : unit.Weapons) {
      if (hands && weapon) hands->RemoveWeapon(*weapon);
      battle::AssetLoadUtils::ReleaseInstance(weapon);
    }
    engine::Destroy(unit.Figure.Get());
  }
  _units.clear();
  _unitDescriptions.clear();
  _globalMapUiController->Shutdown();
  _globalMapManager->Shutdown();
}

// --- Visibility

bool GlobalMapFakeManager::IsVisible() const {
  // The camera's object stands for the whole map, since SetVisible switches it together with the
  // light and this object.
  return _camera && _camera->Object().IsActiveInHierarchy();
}

void GlobalMapFakeManager::SetVisible(bool value) {
  _cameraManager->SetGlobalMapActive(value);
  _camera->Object().SetActive(value);
  _light->SetActive(value);
  Object().SetActive(value);
  _globalMapManager->UpdateLocationsStatus(true);
  _globalMapUiController->SetVisible(value);
}

bool GlobalMapFakeManager::CanBecomeInvisible() const {
  return _globalMapUiController->CanBecomeInvisible();
}

// Narrow screens show the map from west to east like wide ones, or raids would be hidden beside them.
void GlobalMapFakeManager::FitCamera() const {
  // Works with half the height of the view at distance 1, which is the tangent of half the angle.
  // At 60 degrees and an aspect of 4:3, 0.577 is multiplied by 1.333 to 0.770, which gives about
  // 75 degrees. On screens of 16:9 or wider, the factor is 1 and the default angle remains.
  constexpr float kWideAspect = 16.0f / 9, kDegrees = 180 / std::numbers::pi_v<float>;
  const float height =
      std::tan(_cameraDefaultFieldOfView / 2 / kDegrees) * std::max(kWideAspect / _camera->Aspect(), 1.0f);
  _camera->SetFieldOfView(2 * std::atan(height) * kDegrees);
}

void GlobalMapFakeManager::ResetCameraPosition() {
  _camera->GetTransform().SetPosition(_cameraDefaultPosition);
}

// --- Units

Task<> GlobalMapFakeManager::CreateUnit(size_t index) {
  Unit unit;
  // A draw of 50 gives 0 and 51 gives 1. OnUpdate later switches between the two.
  unit.AimingType = PresentationRandom::Int(0, 100) >= 51 ? 1 : 0;
  unit.Figure = engine::Instantiate(_unitTemplate, &_unitPoints[index]->Object(), engine::Place::Local);
  unit.Animator = unit.Figure->FindBelow<engine::Animator>();
  unit.Equipment = _globalMapManager->GetRandomBotEquipment();
  // The default is needed because the equipment is dereferenced below.
  if (!unit.Equipment) unit.Equipment = _globalMapManager->GetDefaultBotEquipment();
  if (auto* outfit = unit.Figure->FindBelow<battle::EquipmentVisualController>())
    outfit->UpdateFrom(*unit.Equipment, false);
  std::vector<const items::Item*> weapons;  // the unit holds the first one
  // The order of the slots decides which weapon is held: with an empty primary slot, the secondary
  // weapon comes before the handgun.
  for (const auto slot : {items::EquipmentSlotType::PrimaryWeapon, items::EquipmentSlotType::SecondaryWeapon,
                          items::EquipmentSlotType::Handgun})
    if (const items::Item* weapon = unit.Equipment->GetItemFromSlot(slot)) weapons.push_back(weapon);
  if (!weapons.empty()) unit.ActiveWeapon = weapons.front();
  // The unit joins the list before its weapons load, because LoadWeapon looks it up by index. The
  // local variable must not be used after the move.
  _units.push_back(std::move(unit));
  for (const items::Item* weapon : weapons) co_await LoadWeapon(index, weapon);

  UnitDescription description;
  description.IsEnemy = PresentationRandom::Int(0, 100) >= 51;
  const std::string kind = battle::TextOf("GlobalMap", description.IsEnemy ? "enemy-name" : "ally-name");
  // Draws again while an earlier unit has the same name. This ends only if there are more numbers
  // in the range than units of one kind.
  do {
    description.Name = kind + " " + std::to_string(PresentationRandom::Int(10, 100));
  } while (std::ranges::count(_unitDescriptions, description.Name, &UnitDescription::Name) > 0);
  if (auto* side = _units[index].Figure->Find<AbstractSwitcher>()) side->SetState(!description.IsEnemy);
  // Added after the weapons have loaded, so during loading there can be fewer descriptions than
  // units.
  _unitDescriptions.push_back(std::move(description));
}

Task<> GlobalMapFakeManager::LoadWeapon(size_t index, const items::Item* weapon) {
  // Together the waits last about five seconds (1001 times 5 ms), the limit for the parts of one
  // weapon.
  constexpr int kMaxWaits = 1001;
  constexpr double kWait = 5;  // milliseconds
  if (!weapon->HasComponent<items::FirearmComponent>()) co_return;
  // The number of weapons before loading is the place of the new one. If the number is unchanged
  // afterwards, the callback wasn't called and there is no model to set up.
  const size_t place = _units[index].Weapons.size();
  const Task<> loading = battle::AssetLoadUtils::InstantiateWithCallback(
      *this, weapon->GetComponent<items::BaseComponent>()->VisualName(),
      [this, index](engine::SceneObject& model) { _units[index].Weapons.emplace_back(&model); }, &Object());
  while (!loading.IsFinished()) co_await engine::NextFrame();
  const Unit& unit = _units[index];
  if (unit.Weapons.size() == place) co_return;  // the weapon couldn't be loaded
  engine::SceneObject& model = *unit.Weapons[place];
  // The other weapons are attached too, but stay inactive at their attach points.
  const bool isActive = weapon == unit.ActiveWeapon;
  if (auto* hands = unit.Figure->FindBelow<battle::WeaponAttachController>()) {
    hands->AddWeapon(model, weapon->GetComponent<items::FirearmComponent>()->Handling().InactiveAttachPoint, true);
    hands->SetWeaponActive(model, isActive, false, false);
  }
  if (isActive) UpdateAnimator(unit);
  auto* visual = model.Find<battle::ItemVisualController>();
  const items::SlotItemsContainer* slots = items::GetSlots(*weapon);
  // A weapon without slots or without a visual controller has no parts to wait for.
  if (!visual || !slots) co_return;
  visual->UpdateFrom(*slots, false, true);
  // Goes on when the limit is reached, even if parts are still loading, so that one weapon can't
  // hold up the remaining units and the screen.
  for (int i = 0; i < kMaxWaits && !visual->CheckAssetsLoaded(); ++i) co_await engine::Delay(kWait);
}

void GlobalMapFakeManager::OnUpdate() {
  // Repeated because the aspect changes with the window. Before Initialize, the default angle
  // isn't known yet.
  if (_initializationTask) FitCamera();
  const double now = engine::FrameClock::Get().SinceSceneLoad();
  for (Unit& unit : _units) {
    if (!unit.ActiveWeapon) continue;
    if (now >= unit.AimingTypeChangeTime) {
      // Turns 0 into 1 and 1 into 0. The next change is drawn for each unit separately, 5 to 15
      // seconds ahead, so the figures don't move in step.
      unit.AimingType = 1 - unit.AimingType;
      unit.AimingTypeChangeTime = now + PresentationRandom::Float(5, 15);
    }
    UpdateAnimator(unit);  // the animator forgets its parameters while the map is hidden
  }
}

// Needs an active weapon: OnUpdate skips units without one, and LoadWeapon calls this just for the
// weapon that is held. If that isn't a firearm, the animator is left unchanged.
void GlobalMapFakeManager::UpdateAnimator(const Unit& unit) const {
  engine::Animator* animator = unit.Animator.Get();
  const auto* firearm = unit.ActiveWeapon->GetComponent<items::FirearmComponent>();
  if (!animator || !firearm) return;
  const items::WeaponHandlingData& handling = firearm->Handling();
  const battle::AnimatorParameterIds& ids = _animatorParameterIds;
  animator->SetInt(ids.WeaponReloadType, handling.ReloadAnimationType);
  animator->SetInt(ids.WeaponShotType, handling.ShotAnimationType);
  animator->SetInt(ids.WeaponHandleType, handling.HandleAnimationType);
  animator->SetInt(ids.WeaponTacticalHandleType, handling.TacticalHandleAnimationType);
  animator->SetInt(ids.WeaponTakeType, handling.TakeRightAnimationType);
  animator->SetInt(ids.WeaponRemoveType, handling.RemoveRightAnimationType);
  animator->SetInt(ids.WeaponTakeInAdsType, handling.TakeInAdsAnimationType);
  animator->SetBool(ids.IsArmed, true);
  animator->SetBool(ids.IsAiming, true);
  animator->SetInt(ids.AimingType, unit.AimingType);
}

// --- Data for the screen

int32_t GlobalMapFakeManager::CurrentUnitsCount() const {
  return _globalMapManager->CurrentUnitsCount();
}

int32_t GlobalMapFakeManager::MaxUnitsCount() const {
  return _globalMapManager->MaxUnitsCount();
}

// Returns the point at which the figure was created. The index must be below the number of points.
engine::Vec3 GlobalMapFakeManager::GetUnitPosition(int32_t index) const {
  return _unitPoints[static_cast<size_t>(index)]->Position();
}

const UnitDescription& GlobalMapFakeManager::GetUnitDescription(int32_t index) const {
  return _unitDescriptions[static_cast<size_t>(index)];
}

const std::vector<meta::GlobalMapLocation>& GlobalMapFakeManager::GetLocations() const {
  return _globalMapManager->GetLocations();
}

// A random number of seconds, not a measurement, and a new one on each call. A caller that needs a
// stable value has to keep it.
float GlobalMapFakeManager::GetDeployEstimatedTime() const {
  return PresentationRandom::Float(25, 30);
}

}  // namespace ui
