/*
 * Turns the outcome of each client prediction into one InputReadback per character and puts it
 * into the character's ring under the current tick, where the input sampling picks it up one tick
 * later. OnUpdate starts from aiming and character state, lets ReadWeapon fill in the weapon's
 * part, and then limits the view for a ladder climb or for a running operation. Whatever a
 * character lacks simply keeps the struct's default.
 */
#include "battle/rules/control/InputReadback.h"

#include "battle/rules/character/AimingState.h"
#include "battle/rules/locomotion/Ladders.h"
#include "battle/rules/state/ContinuousOperationState.h"
#include "battle/rules/weapons/WeaponGlow.h"
#include "battle/rules/world/InteractionData.h"
#include "core/values/MathUtils.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

namespace {

// Without a Weapon on the entity nothing is written, so the action stays Idle and AmmoInClip stays
// -1.
void ReadWeapon(const engine::World& world, engine::Entity weapon, InputReadback& readback) {
  if (!world.Has<Weapon>(weapon)) return;
  const auto* predicted = world.Get<WeaponPredictedState>(weapon);
  readback.WeaponAction = world.Get<WeaponInterpolatedState>(weapon)->Action;
  readback.IsFiring = predicted && IsFiring(readback.WeaponAction, *predicted);
  // Glow, ammunition and magnification are read only for weapons with these settings. For the
  // others AmmoInClip stays -1, and the magnification stays at the 1 that OnUpdate has set.
  if (!world.Has<AutoShootGeneralSettings>(weapon)) return;
  if (const auto* glow = world.Get<WeaponGlow>(weapon); glow && predicted) {
    readback.WeaponGlowAllowsShooting = glow->ShootingAllowed;
    readback.WeaponGlowOutsideHipLimitedDistance = glow->OutsideHipLimitedDistance;
    readback.AmmoInClip = predicted->AmmoInClip;
  }
  if (const auto* aiming = world.Get<WeaponAimingSettings>(weapon))
    readback.WeaponMagnification = aiming->Magnification;
}

}  // namespace

void ReadbackDataForInputSystem::Describe(engine::TypeBuilder<ReadbackDataForInputSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
// The place in the frame matters: after the prediction, whose results are read here, and before
// the camera update.
void ReadbackDataForInputSystem::Place(engine::SystemPlace& p) {
  p.After("AfterPredictionSystemGroup").On(engine::WorldKind::Client).NeedsServices().Requires<net::GlobalGameTime>();
  p.Before("CameraUpdateSystemGroup");
}

void ReadbackDataForInputSystem::InjectFrom(engine::Scope& scope) {
  _gameplayConstants = &scope.Get<items::IGameplayConstantsDataRepository>().GetData();
  scope.Get(_interactions);
}

void ReadbackDataForInputSystem::OnCreate() {
  // OnUpdate dereferences these components without a check because the query demands them.
  // ContinuousOperationState isn't demanded, so it is tested there.
  _characters = NewQuery()
                    .All<AimingState, CharacterState, CharacterPredictedState, LadderLocomotionData, WeaponLink>()
                    .All<engine::CommandRing<InputReadback>>();
}

void ReadbackDataForInputSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  Each(_characters, [&](engine::Entity character) {
    const AimingState& aiming = *world.Get<AimingState>(character);
    const CharacterState& state = *world.Get<CharacterState>(character);
    InputReadback readback{.OffsetPitch = aiming.OffsetPitch,
                           .OffsetYaw = aiming.OffsetYaw,
                           .ObstacleWarning = aiming.ObstacleWarning,
                           .CurrentControlModeType = state.ControlModeType,
                           .WeaponMagnification = 1};
    ReadWeapon(world, world.Get<WeaponLink>(character)->Value, readback);
    if (state.Action == CharacterBase::Action::ClimbLadder) {
      // A client that rejoined the raid during the climb doesn't know the ladder, but the body faces it.
      const auto& ladder = *world.Get<LadderLocomotionData>(character);
      const float yaw =
          ladder.LadderEntity
              ? ladder.LadderYaw
              : core::RotationUtils::ClampTo360(core::RotationUtils::GetYaw(PoseOf(world, character).rotation));
      // In the tick in which the climb starts the character is turned to the ladder; in later
      // ticks the view is only kept near it.
      RestrictYaw(readback, yaw, items::InteractionId::ClimbLadder, state.ActionStartTick == tick);
    }
    const auto* operation = world.Get<ContinuousOperationState>(character);
    // An operation restricts the view only while it is active and the prediction forbids the
    // character to rotate.
    if (!world.Get<CharacterPredictedState>(character)->IsRotationAllowed && operation && operation->IsActive)
      RestrictYaw(readback, operation->LockedYaw, operation->InteractionId, operation->StartTick == tick);
    world.Get<engine::CommandRing<InputReadback>>(character)->Put(tick, readback);
  });
}

// Limits the player's view to a range around `yaw`, so that he looks at what his character works on.
void ReadbackDataForInputSystem::RestrictYaw(InputReadback& readback, float yaw, items::InteractionId interactionId,
                                             bool isStart) const {
  // The standard angle applies both when the interaction has no data and when its data names no
  // angle of its own.
  const auto* interaction = _interactions->TryGetData(static_cast<int32_t>(interactionId));
  const float standard = _gameplayConstants->InteractionSettings.CameraAngleRestrictionDuringInteraction;
  const float angle = interaction ? interaction->CameraAngleRestrictionDuringInteraction.value_or(standard) : standard;
  readback.CustomYaw = yaw;
  // 180 degrees to either side is the full circle, so there is nothing to clamp and YawOperation
  // stays as it was. With an angle of 60 and a yaw of 90 the view stays between 30 and 150.
  if (angle >= 180) return;
  readback.YawClampingAngle = angle;
  readback.YawOperation =
      isStart ? InputReadback::CustomYawOperation::Override : InputReadback::CustomYawOperation::ClampToCustomAngle;
}

}  // namespace battle
