#pragma once

#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/LocomotionState.h"
#include "items/components/CharacterComponent.h"

namespace battle {

// On every character: the settings of its platform.
struct CharacterSettings {
  items::CharacterSettingsData Value;

  const items::CharacterSettingsData::PoseSettings& GetPoseSettings(LocomotionPose pose) const {
    return pose == LocomotionPose::Crouch ? Value.CrouchPose : Value.StandPose;
  }
};

namespace ControlModes {

inline constexpr ControlModeType kDefaultModeType = ControlModeType::ThirdPerson;

constexpr bool IsAiming(ControlModeType mode) {
  return mode == ControlModeType::AimDownSight || mode == ControlModeType::ThirdPersonAimDownSight;
}
constexpr LocomotionMoveType MoveTypeOf(ControlModeType mode) {
  return mode == ControlModeType::Sprint ? LocomotionMoveType::Free : LocomotionMoveType::Strafe;
}
// The speed modifier for a control mode. Throws for None.
float GetSpeedModifier(const items::CharacterSettingsData::SpeedModifier& speedModifier, ControlModeType mode);

}  // namespace ControlModes

namespace CharacterActions {

// Whether the action blocks some abilities while it goes on.
constexpr bool DependsOnInteraction(CharacterBase::Action action) {
  using Action = CharacterBase::Action;
  return action == Action::RemoveEquipment || action == Action::TakeEquipment ||
         action == Action::PerformingInteraction || action == Action::BeforeContinuousOperation ||
         action == Action::PerformingContinuousOperation || action == Action::AfterContinuousOperation;
}
constexpr bool RequiresAimReset(CharacterBase::Action action) {
  return action == CharacterBase::Action::RemoveEquipment || action == CharacterBase::Action::TakeEquipment;
}

}  // namespace CharacterActions
}  // namespace battle
