/*
 * Feeds the client's cameras from the characters that they target. Each update copies the view
 * angles into the camera inputs, switches the cameras of each rig by control mode and pose, and
 * then hands the eyes of the first-person figure to the sight and first-person cameras. The passes
 * use separate queries, which all need a CameraTarget. Where the target lacks the needed data, a
 * pass leaves the camera's components as they were.
 */
#include "battle/rules/character/CharacterCameraSyncSystem.h"

#include <algorithm>

#include "battle/rules/character/AimingGeometry.h"
#include "battle/rules/character/CharacterVisualRepresentation.h"
#include "battle/stage/camera/CameraComponents.h"
#include "battle/stage/camera/CameraControls.h"
#include "battle/stage/camera/CharacterCameraController.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;

namespace {

// Returns the eyes of the character's first-person figure, or null without such a figure.
engine::Transform* FindEyes(const engine::World& world, Entity character) {
  // Any link of this chain may be missing, and the null then runs through to the result, so
  // callers need to test just that.
  const auto* base = world.Get<CharacterBase>(character);
  const engine::SceneObject* figure = base ? FindCompanion(world, base->FirstPersonVisual) : nullptr;
  const auto* representation = figure ? figure->Find<CharacterFirstPersonVisualRepresentation>() : nullptr;
  return representation ? representation->CameraTransform() : nullptr;
}

}  // namespace

void CharacterCameraSyncSystem::Describe(engine::TypeBuilder<CharacterCameraSyncSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterCameraSyncSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client).NeedsServices();
  p.After("CharacterFirstPersonAnimationUpdateSystem");
}

void CharacterCameraSyncSystem::InjectFrom(engine::Scope& scope) {
  // Points into the repository's data without copying it, so the data must outlive this system's
  // use of it.
  _settings = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().CameraSettings;
}

void CharacterCameraSyncSystem::OnCreate() {
  _cameras = NewQuery().All<CameraInput, CameraTarget>();
  _rigs = NewQuery().All<CharacterCameraCollection, CameraTarget>();
  _sightCameras = NewQuery().All<AimDownSightCamera, CameraTarget>();
  _firstPersonCameras = NewQuery().All<FirstPersonCamera, CameraTarget>();
}

void CharacterCameraSyncSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_cameras, [&](Entity camera) {
    if (const auto* aiming = world.Get<AimingState>(world.Get<CameraTarget>(camera)->Entity))
      *world.Get<CameraInput>(camera) = {aiming->ViewYaw, aiming->ViewPitch};
  });
  Each(_rigs, [&](Entity rig) { SwitchCameras(rig); });
  Each(_sightCameras, [&](Entity camera) { UpdateSight(camera); });
  Each(_firstPersonCameras, [&](Entity camera) {
    if (engine::Transform* eyes = FindEyes(world, world.Get<CameraTarget>(camera)->Entity))
      world.Get<FirstPersonCamera>(camera)->CameraTransform = eyes;
  });
}

// The four conditions exclude each other, so at most one of them holds. In a control mode that
// none of them names, all four cameras are switched off.
void CharacterCameraSyncSystem::SwitchCameras(Entity rig) const {
  const engine::World& world = GetWorld();
  const Entity target = world.Get<CameraTarget>(rig)->Entity;
  const auto* character = world.Get<CharacterState>(target);
  const auto* locomotion = world.Get<LocomotionState>(target);
  // Without both states the rig keeps the camera chosen last.
  if (!character || !locomotion) return;
  const CharacterCameraCollection& cameras = *world.Get<CharacterCameraCollection>(rig);
  const ControlModeType mode = character->ControlModeType;
  const bool isAimingOverShoulder = mode == ControlModeType::ThirdPersonAimDownSight;
  const bool isCrouching = locomotion->Pose == LocomotionPose::Crouch;
  // Leaves a camera entity without CameraEnabled alone, so a rig needn't have all four.
  const auto enable = [&](Entity camera, bool isOn) {
    if (auto* enabled = GetWorld().Get<CameraEnabled>(camera)) enabled->Value = isOn;
  };
  enable(cameras.FirstPersonCamera, mode == ControlModeType::FirstPerson);
  enable(cameras.AimDownSightCamera, mode == ControlModeType::AimDownSight);
  enable(cameras.ThirdPersonAimDownSightCamera, isAimingOverShoulder && !isCrouching);
  enable(cameras.ThirdPersonCrouchAimDownSightCamera, isAimingOverShoulder && isCrouching);
  // The field of view set below concerns just the two cameras over the shoulder.
  if (!isAimingOverShoulder) return;

  // Magnification 2 and more has the narrowest field of view.
  const float zoom = std::clamp(AimedWeapon::Of(world, target).Magnification - 1, 0.0f, 1.0f);
  // Magnification 1 gives the start value and 2 the end value. With 60 and 40 as these two, 1.5
  // gives 50, and 3 still gives 40 because zoom is clamped to 1.
  const float start = _settings->ThirdPersonAimDownSightStartFov, end = _settings->ThirdPersonAimDownSightEndFov;
  // Both cameras get the value though just one is on, so crouching or standing up while aiming
  // switches to a camera with the same field of view.
  for (const Entity camera : {cameras.ThirdPersonAimDownSightCamera, cameras.ThirdPersonCrouchAimDownSightCamera})
    SetFieldOfView(camera, start + zoom * (end - start));
}

void CharacterCameraSyncSystem::SetFieldOfView(Entity camera, float fov) const {
  const auto* link = GetWorld().Get<VirtualCameraLink>(camera);
  // Does nothing while the entity has no link or the link yields no camera.
  if (engine::VirtualCamera* shown = link ? link->VirtualCamera.Get() : nullptr) shown->SetFieldOfView(fov);
}

void CharacterCameraSyncSystem::UpdateSight(Entity camera) const {
  engine::World& world = GetWorld();
  const Entity target = world.Get<CameraTarget>(camera)->Entity;
  engine::Transform* eyes = FindEyes(world, target);
  // The sight camera needs both the eyes and the scene object of the aimed weapon. Until both are
  // there, its last values stay.
  if (!eyes || !FindCompanion(world, AimedWeapon::Of(world, target).Entity)) return;
  // Read for FireBlocked, which forces the magnification to 1 whatever the weapon's sight offers.
  const CharacterState& character = *world.Get<CharacterState>(target);
  const AimingState& aiming = *world.Get<AimingState>(target);
  // A local copy, so the control mode set in it affects the attach point calculated below but not
  // the character.
  AimingSituation situation = AimingSituation::Of(world, target);
  situation.ControlMode = ControlModeType::AimDownSight;  // the camera is kept ready before the player aims
  *world.Get<AimDownSightCamera>(camera) = {
      .CameraTransform = eyes,
      .ViewRollOffset = aiming.ViewRollOffset,
      .WeaponAttachPoint = CharacterAimingStateUtils::GetAdsWeaponAttachPoint(aiming, situation),
      .SightPoint = situation.Weapon.SightPoint,
      .FromFov = _settings->AimDownSightBaseCameraStartFov,
      .BaseFov = _settings->AimDownSightBaseCameraFov,
      .Magnification = character.FireBlocked ? 1 : situation.Weapon.Magnification};
}

}  // namespace battle
