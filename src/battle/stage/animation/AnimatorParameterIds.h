#pragma once

#include <cstdint>

namespace battle {

// The hashes of the parameters that the animators of character figures have.
struct AnimatorParameterIds {
  void Init();

  int32_t VelocityMagnitude = 0;
  int32_t MoveAnimationSpeedModifier = 0;
  int32_t HorizontalVelocity = 0;
  int32_t VerticalVelocity = 0;
  int32_t TurnMagnitude = 0;  // positive to the right
  int32_t JammedLegs = 0;
  int32_t IsArmed = 0;
  int32_t IsAiming = 0;
  int32_t IsStrafing = 0;
  int32_t IsCrouching = 0;
  int32_t IsGrounded = 0;
  int32_t IsFalling = 0;
  int32_t IsSprinting = 0;
  int32_t IsDead = 0;  // was dead when first seen, and lies
  int32_t Death = 0;   // is dead
  int32_t DeathType = 0;
  int32_t DeathRandomizer = 0;  // chooses among the animations
  int32_t DeathTrigger = 0;
  int32_t ImpactSide = 0;
  int32_t IsOnLadder = 0;
  int32_t IsInteracting = 0;
  int32_t Damage = 0;
  int32_t DamageSide = 0;  // chosen by ImpactAnimationSettingsAsset
  int32_t Random = 0;      // the same, for attacks
  int32_t WeaponType = 0;  // nothing sets it yet
  int32_t WeaponHandleType = 0;
  int32_t WeaponTacticalHandleType = 0;
  int32_t WeaponReloadType = 0;
  int32_t FirearmReloadAnimationSpeedModifier = 0;
  int32_t WeaponShotType = 0;
  int32_t WeaponTakeType = 0;
  int32_t WeaponRemoveType = 0;
  int32_t WeaponChangeAnimationSpeedModifier = 0;
  int32_t WeaponAttackAnimationSpeedModifier = 0;
  int32_t WeaponTakeInAdsType = 0;
  int32_t AimingType = 0;  // 1 while aiming, else 0
  int32_t AimingAngle = 0;
  int32_t Additive = 0;  // 1 with a weapon in hand, else 0
  int32_t Reload = 0;
  int32_t ReloadStart = 0;
  int32_t ReloadEnd = 0;
  int32_t IsAmmoCharged = 0;  // the chamber is loaded during the reload
  int32_t Attack = 0;
  int32_t RemoveEquipment = 0;
  int32_t TakeEquipment = 0;
  int32_t Jump = 0;
  int32_t Charge = 0;
  int32_t FireBlocked = 0;
  int32_t LadderStart = 0;
  int32_t Ladder = 0;
  int32_t LadderEnd = 0;
  int32_t LadderDirection = 0;
  int32_t LadderHand = 0;  // -1: the left hand is the upper one, 1: the right one
  int32_t LadderZone = 0;
  int32_t InteractionStart = 0;
  int32_t Interaction = 0;
  int32_t InteractionEnd = 0;
  int32_t InteractionType = 0;
  int32_t InteractionParam1 = 0;  // such as the body part that is repaired
  int32_t Pose = 0;               // only for previews
};

// The hashes of the tags by which the simulation knows the states of these animators.
struct AnimatorTags {
  void Init();

  int32_t EnableFireBlocking = 0;  // the weapon is held so that an obstacle can keep it from firing
};

}  // namespace battle
