#include "battle/rules/character/CharacterCameraSyncSystem.h"

#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterSettings.h"
#include "battle/rules/locomotion/LocomotionState.h"
#include "battle/stage/camera/CameraComponents.h"
#include "battle/stage/camera/CharacterCameraController.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;

void CharacterCameraSyncSystem::Describe(engine::TypeBuilder<CharacterCameraSyncSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterCameraSyncSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client).NeedsServices();
}

void CharacterCameraSyncSystem::InjectFrom(engine::Scope& scope) {
  _settings = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().CameraSettings;
}

void CharacterCameraSyncSystem::OnCreate() {
  _cameras = NewQuery().All<CameraInput, CameraTarget>();
  _rigs = NewQuery().All<CharacterCameraCollection, CameraTarget>();
}

void CharacterCameraSyncSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_cameras, [&](Entity camera) {
    if (const auto* aiming = world.Get<AimingState>(world.Get<CameraTarget>(camera)->Entity))
      *world.Get<CameraInput>(camera) = {aiming->ViewYaw, aiming->ViewPitch};
  });
  Each(_rigs, [&](Entity rig) {
    const Entity target = world.Get<CameraTarget>(rig)->Entity;
    const auto* character = world.Get<CharacterState>(target);
    const auto* locomotion = world.Get<LocomotionState>(target);
    if (!character || !locomotion) return;
    const bool isAiming = ControlModes::IsAiming(character->ControlModeType);
    const bool isCrouching = locomotion->Pose == LocomotionPose::Crouch;
    const CharacterCameraCollection cameras = *world.Get<CharacterCameraCollection>(rig);
    SwitchAimingCamera(cameras.ThirdPersonAimDownSightCamera, isAiming && !isCrouching);
    SwitchAimingCamera(cameras.ThirdPersonCrouchAimDownSightCamera, isAiming && isCrouching);
  });
}

void CharacterCameraSyncSystem::SwitchAimingCamera(Entity camera, bool isOn) const {
  if (auto* enabled = GetWorld().Get<CameraEnabled>(camera)) enabled->Value = isOn;
  const auto* link = GetWorld().Get<VirtualCameraLink>(camera);
  engine::VirtualCamera* shown = link ? link->VirtualCamera.Get() : nullptr;
  if (shown) shown->SetFieldOfView(_settings->ThirdPersonAimDownSightStartFov);
}

}  // namespace battle
