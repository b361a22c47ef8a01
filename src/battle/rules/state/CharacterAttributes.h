#pragma once

#include <cstdint>

#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/LocomotionState.h"

namespace items {
class IReadOnlyAttributeHost;
}

namespace battle {

// The attributes of a character that the simulation reads in every tick, taken from those of its player. Rates are
// amounts a second; abilities are true when the character has them.
struct CharacterAttributesState {
  float WeaponChangeDurationMultiplier = 0;
  float LegsJammingIntensity = 0;
  float ArmsShakingIntensity = 0;
  float InteractiveObjectHighlightDistance = 0;
  float EasyInteractionDistance = 0;
  float EasyInteractionSectorAngle = 0;
  float CarryingWeightLimit = 0;
  float ArmsStaminaMaxAmount = 0;
  float ArmsStaminaLowLevelAmount = 0;
  float ArmsStaminaAdsBurnRate = 0;
  float ArmsStaminaIdleRestoreRate = 0;
  float EnterAdsDurationMultiplier = 0;
  float LegsStaminaMaxAmount = 0;
  float LegsStaminaLowLevelAmount = 0;
  float LegsStaminaJumpBurnRate = 0;
  float LegsStaminaStandRestoreRate = 0;
  float LegsStaminaWalkRestoreRate = 0;
  float LegsStaminaRunRestoreRate = 0;
  float LegsStaminaSprintRestoreRate = 0;
  float LegsStaminaJumpRestoreRate = 0;
  float FallingLegsJammingChanceMultiplier = 0;
  float RadiationResistance = 0;
  bool DissectionAbility = false;
  bool AimDownSightAbility = false;
  bool AttackAbility = false;
  bool WalkAbility = false;
  float WalkBaseSpeed = 0;  // speeds are factors of the speeds of the pose
  float WalkMoveSpeed = 0;
  float WalkStaminaBurnRate = 0;
  bool RunAbility = false;
  float RunBaseSpeed = 0;
  float RunMoveSpeed = 0;
  float RunStaminaBurnRate = 0;
  bool SprintAbility = false;
  float SprintBaseSpeed = 0;
  float SprintMoveSpeed = 0;
  float SprintStaminaBurnRate = 0;
  bool CrouchAbility = false;
  float CrouchBaseSpeed = 0;
  float CrouchMoveSpeed = 0;
  bool JumpAbility = false;
  float JumpHeightMultiplier = 0;
  float MovementSoundVolumeMultiplier = 0;
  float MovementSoundMaxDistanceMultiplier = 0;
  uint32_t AttributesChangedTick = 0;  // 0 until the attributes are known

  // Walking uses the run speed, too: the player only pushes the stick less.
  float GetMoveSpeed(ControlModeType mode, LocomotionPose pose) const {
    if (mode == ControlModeType::Sprint) return SprintMoveSpeed;
    return pose == LocomotionPose::Crouch ? CrouchMoveSpeed : RunMoveSpeed;
  }
  // Writes everything but the tick. Attributes that the host doesn't know become 0 or false.
  void UpdateFrom(const items::IReadOnlyAttributeHost& attributeHost);
};

}  // namespace battle
