/*
 * Calculates where a character's eyes, camera, weapon and aim point are, from its angles and its
 * situation. AimingSituation::Of collects pose, speed, position and weapon from the world, and
 * CalculateAimingState picks one of three calculations by the control mode. The normal and the
 * sight calculation place the weapon through GetHoldingPoint and SetWeaponPoints; the first-person
 * one leaves the weapon alone. InterpolatedAimingStateUpdate does the normal calculation on
 * clients for characters that aren't predicted. The angles must be up to date before any of this
 * runs.
 */
#include "battle/rules/character/AimingGeometry.h"

#include "battle/rules/character/CharacterWeaponAttachPoints.h"
#include "battle/rules/state/WeaponState.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/replication/Replicas.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Pose;
using engine::Quat;
using engine::Vec3;
using HoldingPoint = CharacterWeaponAttachPointsBlobAsset::AttachPoint;

namespace {

// How far ahead of the camera AimPoint lies in all three calculations. No obstacles are considered
// here.
constexpr float kAimDistance = 50;

Vec3 Up(float height) {
  return {0, height, 0};
}

// Returns the character's position rounded to millimetres, as clients get it from the server.
Vec3 TrimmedPosition(const AimingSituation& situation) {
  // Only the weapon's points use this position. Eyes and camera use the exact one, so they don't
  // move in steps.
  return core::Quantization::Trim(situation.Position, core::Quantization::kTranslationQuantization);
}

float EyeHeight(const AimingSituation& situation) {
  return situation.Settings.GetPoseSettings(situation.Pose).EyeHeight;
}

HoldingPoint GetHoldingPoint(const AimingState& aimingState, const AimingSituation& situation, float eyeHeight) {
  constexpr Vec3 kFromEyes{0.15f, -0.2f, 0.35f};
  // Without attach points the weapon is held a little to the right of, below and ahead of the
  // eyes. With eyes at 1.6 that is (0.15, 1.4, 0.35), and true asks the caller to turn it by the
  // pitch.
  if (!situation.AttachPoints) return {{Up(eyeHeight) + kFromEyes, Quat()}, true};
  // The attach points take a speed from 0 to 1 without direction: -0.4 becomes 0.4, and 1.7
  // becomes 1.
  const float speed = core::MathUtils::Clamp(std::abs(situation.Speed), 0.0f, 1.0f);
  return situation.AttachPoints->GetWeaponAttachPoint(situation.Weapon.HandleAnimationType, situation.Pose,
                                                      situation.ControlMode, speed, aimingState.Pitch);
}

// Sets the points of the weapon. `hand` is the weapon's pose in the world.
void SetWeaponPoints(AimingState& aimingState, const Pose& hand, Vec3 barrelShootPoint) {
  aimingState.HandlePoint = hand.position;
  aimingState.BarrelPoint = engine::TransformPoint(hand, barrelShootPoint);
  // Dropping z keeps the point level with the hand along the barrel: a muzzle at (0, 0.05, 0.6)
  // gives (0, 0.05, 0).
  aimingState.ProjectileSpawnPoint = engine::TransformPoint(hand, {barrelShootPoint.x, barrelShootPoint.y, 0});
}

}  // namespace

// Each part is optional. A weapon without one of these components keeps the zeros of that part, so
// without WeaponAimingSettings it has no magnification and its sight point is the hand itself.
AimedWeapon AimedWeapon::Of(const engine::World& world, engine::Entity character) {
  const auto* link = world.Get<WeaponLink>(character);
  if (!link) return {};
  AimedWeapon weapon{link->Value};
  if (const auto* typeInfo = world.Get<WeaponTypeInfo>(link->Value))
    weapon.HandleAnimationType = typeInfo->HandleAnimationType;
  if (const auto* characteristics = world.Get<WeaponCharacteristics>(link->Value))
    weapon.BarrelShootPoint = characteristics->BarrelShootPoint;
  if (const auto* settings = world.Get<WeaponAimingSettings>(link->Value)) {
    weapon.SightPoint = settings->SightPoint;
    weapon.Magnification = settings->Magnification;
  }
  return weapon;
}

// The result refers to the character's settings and attach points and doesn't copy them, so use it
// at once and don't keep it. Settings, locomotion, state and position must exist; attach points
// and weapon may be missing.
AimingSituation AimingSituation::Of(const engine::World& world, engine::Entity character) {
  const auto* attachPoints = world.Get<CharacterWeaponAttachPoints>(character);
  const LocomotionState& locomotion = *world.Get<LocomotionState>(character);
  return {.Settings = *world.Get<CharacterSettings>(character),
          .AttachPoints = attachPoints ? attachPoints->Asset.get() : nullptr,
          .Pose = locomotion.Pose,
          .ControlMode = world.Get<CharacterState>(character)->ControlModeType,
          .Speed = locomotion.AnimatorVelocityMagnitude,
          .Position = world.Get<engine::Position>(character)->value,
          .Weapon = AimedWeapon::Of(world, character)};
}

void CharacterAimingStateUtils::CalculateNormalAimingState(AimingState& aimingState, const AimingSituation& situation) {
  const auto& pose = situation.Settings.GetPoseSettings(situation.Pose);
  const auto& camera =
      ControlModes::IsAiming(situation.ControlMode) ? pose.ThirdPersonAimingCameraOffset : pose.ThirdPersonCameraOffset;
  const Quat aim = aimingState.AimRotation();
  aimingState.EyePosition = situation.Position + Up(pose.EyeHeight);
  // The sideways offset turns with the aim, while the height is always added straight up.
  aimingState.CameraPoint = situation.Position + Up(camera.Height) + engine::Rotate(aim, {camera.Right, 0, 0});
  aimingState.AimPoint = aimingState.CameraPoint + aimingState.GetLookDirection() * kAimDistance;

  const HoldingPoint held = GetHoldingPoint(aimingState, situation, pose.EyeHeight);
  const Vec3 feet = TrimmedPosition(situation);
  // A weapon whose holding point doesn't follow the pitch by itself is turned about the eyes.
  const Vec3 pivot = held.RequireManualPitchRotation ? Up(pose.EyeHeight) : Vec3();
  // If the holding point already follows the pitch, only the yaw is left to apply; turning by the
  // whole aim would count the pitch twice.
  const Quat turn = held.RequireManualPitchRotation ? aim : Quat::Euler(0, aimingState.Yaw, 0);
  // Takes the pivot off the held position, turns the rest and puts the pivot back. With eyes at
  // 1.6 and a point at (0.15, 1.4, 0.35), the part to turn is (0.15, -0.2, 0.35). Looking ahead
  // returns it to height 1.4; a pitch of 90 turns it to (0.15, -0.35, -0.2), which is height 1.25.
  SetWeaponPoints(aimingState, Pose{feet + pivot, turn} * Pose{held.Pose.position - pivot, held.Pose.rotation},
                  situation.Weapon.BarrelShootPoint);
}

Pose CharacterAimingStateUtils::GetAdsWeaponAttachPoint(const AimingState& aimingState,
                                                        const AimingSituation& situation) {
  // The attach points are made for a standing figure. A crouching one holds the weapon in the same place relative to
  // its eyes.
  const float eyeHeight = situation.Settings.Value.StandPose.EyeHeight;
  Pose held = GetHoldingPoint(aimingState, situation, eyeHeight).Pose;
  // With standing eyes at 1.6 and the weapon held at 1.5, the result is -0.1. A crouching
  // character with eyes at 1.1 then holds it at 1.0.
  held.position.y -= eyeHeight;
  return held;
}

void CharacterAimingStateUtils::CalculateAimDownSightAimingState(AimingState& aimingState,
                                                                 const AimingSituation& situation) {
  const Pose held = GetAdsWeaponAttachPoint(aimingState, situation);
  const Quat aim = aimingState.AimRotation();
  const Vec3 eyes = Up(EyeHeight(situation));
  aimingState.EyePosition = situation.Position + eyes;
  // The weapon's points come from the rounded position, unlike the camera's pose below.
  SetWeaponPoints(aimingState, Pose{TrimmedPosition(situation) + eyes, aim} * held, situation.Weapon.BarrelShootPoint);
  // The same pose again, but from the exact eye position, so the view through the sight moves
  // smoothly.
  const Pose weapon = Pose{aimingState.EyePosition, aim} * held;
  aimingState.CameraPoint = engine::TransformPoint(weapon, situation.Weapon.SightPoint);
  // Uses the weapon's rotation instead of the look direction, so a rotation in the attach point
  // also turns the aim.
  aimingState.AimPoint = aimingState.CameraPoint + engine::ForwardOf(weapon.rotation) * kAimDistance;
}

void CharacterAimingStateUtils::CalculateFirstPersonAimingState(AimingState& aimingState,
                                                                const AimingSituation& situation) {
  constexpr float kLowestView = 64;
  const auto& pose = situation.Settings.GetPoseSettings(situation.Pose);
  const auto& camera = pose.FirstPersonCameraOffset;
  const Vec3 look = aimingState.GetLookDirection();
  // The forward offset follows the look direction flattened to the ground and brought back to
  // length 1, so it doesn't shrink with the pitch. At a pitch of 60 the flat part is only 0.5
  // long, yet a Forward of 0.2 still moves the camera by 0.2.
  aimingState.CameraPoint = situation.Position + Up(camera.Height) +
                            engine::Rotate(aimingState.AimRotation(), {camera.Right, 0, 0}) +
                            engine::Normalize(Vec3{look.x, 0, look.z}) * camera.Forward;
  aimingState.AimPoint = aimingState.CameraPoint + look * kAimDistance;
  aimingState.EyePosition = situation.Position + Up(pose.EyeHeight);
  // Limits only the angle of the view: a ViewPitch of 80 becomes 64, while Pitch and the AimPoint
  // calculated from it stay.
  aimingState.ViewPitch = core::MathUtils::Clamp(aimingState.ViewPitch, -90.0f, kLowestView);
}

void CharacterAimingStateUtils::CalculateAimingState(AimingState& aimingState, const AimingSituation& situation) {
  if (situation.ControlMode == ControlModeType::FirstPerson) {
    CalculateFirstPersonAimingState(aimingState, situation);
  } else if (situation.ControlMode == ControlModeType::AimDownSight) {
    CalculateAimDownSightAimingState(aimingState, situation);
  } else {
    // All other modes end up here, aiming or not; the function itself chooses between the two
    // third-person camera offsets.
    CalculateNormalAimingState(aimingState, situation);
  }
}

void InterpolatedAimingStateUpdate::Describe(engine::TypeBuilder<InterpolatedAimingStateUpdate>& t) {
  t.Base<engine::System>();
}
void InterpolatedAimingStateUpdate::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client);
}

void InterpolatedAimingStateUpdate::OnCreate() {
  // Lists the components that AimingSituation::Of dereferences without a check. Removing one of
  // them here would let characters through that lack it.
  _characters = NewQuery()
                    .All<AimingState, CharacterState, engine::Position, LocomotionState, CharacterSettings>()
                    .None<engine::Predicted>();
}

void InterpolatedAimingStateUpdate::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_characters, [&](engine::Entity character) {
    // Other characters are seen from outside, so the normal calculation is used even while they
    // look through a sight.
    CharacterAimingStateUtils::CalculateNormalAimingState(*world.Get<AimingState>(character),
                                                          AimingSituation::Of(world, character));
  });
}

}  // namespace battle
