/*
 * Turns parameter and tag names into the hashes by which animators and state tags are addressed.
 * Init has to run on an instance before its ids are used, since each field is 0 until then. The
 * ids then serve as PropertyId in the parameter lists, which spares hashing a string at each
 * write.
 */
#include "battle/stage/animation/AnimatorParameterIds.h"

#include "battle/stage/animation/AnimatorLink.h"

namespace battle {

// The string has to match the name in the animator; the name of the field plays no part. A
// misspelled string still gives a hash, and nothing here reports it. A new parameter needs both a
// field in the header and a line here, or its id stays 0. The lines don't depend on each other, so
// their order is free.
void AnimatorParameterIds::Init() {
  VelocityMagnitude = Utils::StringToHash("VelocityMagnitude");
  MoveAnimationSpeedModifier = Utils::StringToHash("MoveAnimationSpeedModifier");
  HorizontalVelocity = Utils::StringToHash("HorizontalVelocity");
  VerticalVelocity = Utils::StringToHash("VerticalVelocity");
  TurnMagnitude = Utils::StringToHash("TurnMagnitude");
  JammedLegs = Utils::StringToHash("JammedLegs");
  IsArmed = Utils::StringToHash("IsArmed");
  IsAiming = Utils::StringToHash("IsAiming");
  IsStrafing = Utils::StringToHash("IsStrafing");
  IsCrouching = Utils::StringToHash("IsCrouching");
  IsGrounded = Utils::StringToHash("IsGrounded");
  IsFalling = Utils::StringToHash("IsFalling");
  IsSprinting = Utils::StringToHash("IsSprinting");
  IsDead = Utils::StringToHash("IsDead");
  // IsDead, Death and DeathTrigger are separate parameters with ids of their own, so writing one
  // doesn't write the others.
  Death = Utils::StringToHash("Death");
  DeathType = Utils::StringToHash("DeathType");
  DeathRandomizer = Utils::StringToHash("DeathRandomizer");
  DeathTrigger = Utils::StringToHash("DeathTrigger");
  ImpactSide = Utils::StringToHash("ImpactSide");
  IsOnLadder = Utils::StringToHash("IsOnLadder");
  IsInteracting = Utils::StringToHash("IsInteracting");
  Damage = Utils::StringToHash("Damage");
  DamageSide = Utils::StringToHash("DamageSide");
  Random = Utils::StringToHash("Random");
  WeaponType = Utils::StringToHash("WeaponType");
  WeaponHandleType = Utils::StringToHash("WeaponHandleType");
  WeaponTacticalHandleType = Utils::StringToHash("WeaponTacticalHandleType");
  WeaponReloadType = Utils::StringToHash("WeaponReloadType");
  FirearmReloadAnimationSpeedModifier = Utils::StringToHash("FirearmReloadAnimationSpeedModifier");
  WeaponShotType = Utils::StringToHash("WeaponShotType");
  WeaponTakeType = Utils::StringToHash("WeaponTakeType");
  WeaponRemoveType = Utils::StringToHash("WeaponRemoveType");
  WeaponChangeAnimationSpeedModifier = Utils::StringToHash("WeaponChangeAnimationSpeedModifier");
  WeaponAttackAnimationSpeedModifier = Utils::StringToHash("WeaponAttackAnimationSpeedModifier");
  WeaponTakeInAdsType = Utils::StringToHash("WeaponTakeInAdsType");
  AimingType = Utils::StringToHash("AimingType");
  // This name contains a space, unlike the field. Written without it, the string would be hashed
  // as a different name.
  AimingAngle = Utils::StringToHash("Aiming Angle");
  Additive = Utils::StringToHash("Additive");
  Reload = Utils::StringToHash("Reload");
  ReloadStart = Utils::StringToHash("ReloadStart");
  ReloadEnd = Utils::StringToHash("ReloadEnd");
  IsAmmoCharged = Utils::StringToHash("IsAmmoCharged");
  // The parameter is called Shot in the animator, so the string can't be derived from the field
  // here.
  Attack = Utils::StringToHash("Shot");
  RemoveEquipment = Utils::StringToHash("RemoveEquipment");
  TakeEquipment = Utils::StringToHash("TakeEquipment");
  Jump = Utils::StringToHash("Jump");
  Charge = Utils::StringToHash("Charge");
  FireBlocked = Utils::StringToHash("FireBlocked");
  LadderStart = Utils::StringToHash("LadderStart");
  Ladder = Utils::StringToHash("Ladder");
  LadderEnd = Utils::StringToHash("LadderEnd");
  LadderDirection = Utils::StringToHash("LadderDirection");
  LadderHand = Utils::StringToHash("LadderHand");
  LadderZone = Utils::StringToHash("LadderZone");
  InteractionStart = Utils::StringToHash("InteractionStart");
  Interaction = Utils::StringToHash("Interaction");
  InteractionEnd = Utils::StringToHash("InteractionEnd");
  InteractionType = Utils::StringToHash("InteractionType");
  InteractionParam1 = Utils::StringToHash("InteractionParam1");
  Pose = Utils::StringToHash("Pose");
}

// Uses the same hash function as Tags::OnStateEnter, so a value from here can be passed to
// TagsContainer::ContainsTag and compared with the hashes stored there.
void AnimatorTags::Init() {
  EnableFireBlocking = Utils::StringToHash("EnableFireBlocking");
}

}  // namespace battle
