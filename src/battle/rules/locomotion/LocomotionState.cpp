/*
 * Registers which fields of the movement state and of pushes are sent to other worlds, and how
 * finely.
 */
#include "battle/rules/locomotion/LocomotionState.h"

#include "engine/replication/LayoutRegistry.h"

namespace battle {

void RegisterLocomotionLayouts(engine::LayoutRegistry& layouts) {
  using engine::Factor;
  // MovementSystems.cpp rounds velocity and speed modifier to the same 1000 steps before they are
  // used again, so the two numbers have to change together.
  layouts.Component<LocomotionState>("LocomotionState")
      .Field("CurrentVelocity", &LocomotionState::CurrentVelocity, Factor(1000))
      .Field("CurrentMaxMoveSpeed", &LocomotionState::CurrentMaxMoveSpeed, Factor(1000))
      .Field("CurrentSpeedModifier", &LocomotionState::CurrentSpeedModifier, Factor(1000))
      .Field("AnimatorLocalVelocity", &LocomotionState::AnimatorLocalVelocity, Factor(1000))
      .Field("AnimatorVelocityMagnitude", &LocomotionState::AnimatorVelocityMagnitude, Factor(1000))
      .Field("AnimatorMoveSpeedModifier", &LocomotionState::AnimatorMoveSpeedModifier, Factor(1000))
      .Field("MoveType", &LocomotionState::MoveType)
      .Field("Pose", &LocomotionState::Pose)
      .Field("Phase", &LocomotionState::Phase)
      .Field("PhaseStartTick", &LocomotionState::PhaseStartTick)
      .Field("IsLegDisabled", &LocomotionState::IsLegDisabled);
  // IsAffecting can stay behind: UpdateImpact works it out anew in every tick from the three
  // fields that are sent.
  layouts.Component<LocomotionImpactState>("LocomotionImpactState")
      .Field("ImpactLocalVelocity", &LocomotionImpactState::ImpactLocalVelocity, Factor(1000))
      .Field("Deceleration", &LocomotionImpactState::Deceleration, Factor(1000))
      .Field("TickEnded", &LocomotionImpactState::TickEnded);
}

}  // namespace battle
