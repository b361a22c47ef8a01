/*
 * Tells the replication which fields of three locomotion components travel to clients. Each
 * component is a chain of fields closed by a version. Quantities that change gradually, such as
 * speeds, share one smoothing option; enums, ticks and flags go without it, since a value between
 * two of them would mean nothing.
 */
#include "battle/rules/state/LocomotionState.h"

#include "battle/rules/locomotion/Ladders.h"
#include "engine/replication/LayoutRegistry.h"

namespace battle {

void RegisterLocomotionLayouts(engine::LayoutRegistry& layouts) {
  // Other players' characters walk on when their updates are late.
  const engine::FieldOptions smooth = engine::Factor(1000, engine::Smoothing::Extrapolate);
  // The list ends at IsLegDisabled. Later members, such as LastInputVelocity, don't arrive with
  // the server's state, so a client that replays ticks needs its own values for them.
  layouts.Component<LocomotionState>("LocomotionState")
      .Field("CurrentVelocity", &LocomotionState::CurrentVelocity, smooth)
      .Field("CurrentMaxMoveSpeed", &LocomotionState::CurrentMaxMoveSpeed, smooth)
      .Field("CurrentSpeedModifier", &LocomotionState::CurrentSpeedModifier, smooth)
      .Field("AnimatorLocalVelocity", &LocomotionState::AnimatorLocalVelocity, smooth)
      .Field("AnimatorVelocityMagnitude", &LocomotionState::AnimatorVelocityMagnitude, smooth)
      .Field("AnimatorMoveSpeedModifier", &LocomotionState::AnimatorMoveSpeedModifier, smooth)
      .Field("MoveType", &LocomotionState::MoveType)
      .Field("Pose", &LocomotionState::Pose)
      .Field("Phase", &LocomotionState::Phase)
      .Field("PhaseStartTick", &LocomotionState::PhaseStartTick)
      .Field("IsLegDisabled", &LocomotionState::IsLegDisabled)
      .Version(0xc36f661600e5e494);
  layouts.Component<LocomotionImpactState>("LocomotionImpactState")
      .Field("ImpactLocalVelocity", &LocomotionImpactState::ImpactLocalVelocity, smooth)
      .Field("Deceleration", &LocomotionImpactState::Deceleration, smooth)
      .Field("TickEnded", &LocomotionImpactState::TickEnded)
      .Version(0x3c9809a34b4b95f8);
  // Of the ladder's fields only the height is smoothed; the zone, the direction and the hand
  // change in whole steps.
  layouts.Component<LadderLocomotionData>("LadderLocomotionData")
      .Field("CurrentZone", &LadderLocomotionData::CurrentZone)
      .Field("StartPositionY", &LadderLocomotionData::StartPositionY, smooth)
      .Field("LadderDirection", &LadderLocomotionData::LadderDirection)
      .Field("Hand", &LadderLocomotionData::Hand)
      .Version(0x551bf0a801415378);
}

}  // namespace battle
