#include "battle/rules/character/AimingGeometry.h"

#include "battle/rules/weapons/WeaponState.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/replication/Replicas.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void CharacterAimingStateUtils::CalculateNormalAimingState(AimingState& aimingState,
                                                           const CharacterSettings& characterSettings,
                                                           LocomotionPose locomotionPose, engine::Vec3 translation,
                                                           bool isAiming, engine::Vec3 barrelShootPoint) {
  constexpr float kAimDistance = 50;
  constexpr engine::Vec3 kHandleFromEyes{0.15f, -0.2f, 0.35f};  // turns about the eyes with the aim
  const auto& pose = characterSettings.GetPoseSettings(locomotionPose);
  const auto& camera = isAiming ? pose.ThirdPersonAimingCameraOffset : pose.ThirdPersonCameraOffset;
  aimingState.EyePosition = translation + engine::Vec3{0, pose.EyeHeight, 0};
  aimingState.CameraPoint =
      translation + engine::Vec3{0, camera.Height, 0} + engine::Rotate(aimingState.AimRotation(), {camera.Right, 0, 0});
  aimingState.AimPoint = aimingState.CameraPoint + aimingState.GetLookDirection() * kAimDistance;
  const engine::Vec3 eyes = core::Quantization::Trim(translation, core::Quantization::kTranslationQuantization) +
                            engine::Vec3{0, pose.EyeHeight, 0};
  const engine::Quat aim = aimingState.AimRotation();
  aimingState.HandlePoint = eyes + engine::Rotate(aim, kHandleFromEyes);
  aimingState.BarrelPoint = aimingState.HandlePoint + engine::Rotate(aim, barrelShootPoint);
  aimingState.ProjectileSpawnPoint =
      aimingState.HandlePoint + engine::Rotate(aim, {barrelShootPoint.x, barrelShootPoint.y, 0});
}

engine::Vec3 CharacterAimingStateUtils::GetBarrelShootPoint(const engine::World& world, engine::Entity character) {
  const auto* link = world.Get<WeaponLink>(character);
  const auto* characteristics = link ? world.Get<WeaponCharacteristics>(link->Value) : nullptr;
  return characteristics ? characteristics->BarrelShootPoint : engine::Vec3();
}

void InterpolatedAimingStateUpdate::Describe(engine::TypeBuilder<InterpolatedAimingStateUpdate>& t) {
  t.Base<engine::System>();
}
void InterpolatedAimingStateUpdate::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client);
}

void InterpolatedAimingStateUpdate::OnCreate() {
  _characters = NewQuery()
                    .All<AimingState, CharacterState, engine::Position, LocomotionState, CharacterSettings>()
                    .None<engine::Predicted>();
}

void InterpolatedAimingStateUpdate::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_characters, [&](engine::Entity character) {
    CharacterAimingStateUtils::CalculateNormalAimingState(
        *world.Get<AimingState>(character), *world.Get<CharacterSettings>(character),
        world.Get<LocomotionState>(character)->Pose, world.Get<engine::Position>(character)->value,
        ControlModes::IsAiming(world.Get<CharacterState>(character)->ControlModeType),
        CharacterAimingStateUtils::GetBarrelShootPoint(world, character));
  });
}

}  // namespace battle
