/*
 * Moves values between a bot's agent record and script variables, and feeds the current state's
 * vision settings into the controller component. The two copying nodes work in two stages:
 * OnInitialize resolves the ids in their data to property pointers, and OnUpdate then goes through
 * those pointers without a lookup or a null test. OnUpdate therefore depends on an OnInitialize
 * that returned true. The settings node needs no variables and gets its target from the entity
 * world instead.
 */
#include "ai/nodes/CharacterInformationNodes.h"

#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;

// --- ReadCharacterInformationNode

void ReadCharacterInformationNodeData::Describe(engine::TypeBuilder<ReadCharacterInformationNodeData>& t) {
  using Data = ReadCharacterInformationNodeData;
  // Pairs each name with the member that holds the variable's id. All members here have the same
  // type, so a name bound to the wrong one would still compile.
  t.Field("CurrentAlertStatePropertyId", &Data::CurrentAlertStatePropertyId);
  t.Field("PreviousAlertStatePropertyId", &Data::PreviousAlertStatePropertyId);
  t.Field("AmmoInClipPropertyId", &Data::AmmoInClipPropertyId);
  t.Field("CurrentPositionPropertyId", &Data::CurrentPositionPropertyId);
  t.Field("CurrentDirectionPropertyId", &Data::CurrentDirectionPropertyId);
  t.Field("CurrentEyePositionPropertyId", &Data::CurrentEyePositionPropertyId);
  t.Field("PreferredAttackDistancePropertyId", &Data::PreferredAttackDistancePropertyId);
  t.Field("RangeFightZeroingDistancePropertyId", &Data::RangeFightZeroingDistancePropertyId);
  t.Field("RangeFightMinDistancePropertyId", &Data::RangeFightMinDistancePropertyId);
  t.Field("RangeFightMaxDistancePropertyId", &Data::RangeFightMaxDistancePropertyId);
  t.Field("AttackMaxDistancePropertyId", &Data::AttackMaxDistancePropertyId);
  t.Field("CurrentAnxietyPowerLevelPropertyId", &Data::CurrentAnxietyPowerLevelPropertyId);
}

void ReadCharacterInformationNode::Describe(engine::TypeBuilder<ReadCharacterInformationNode>& t) {
  DescribeNode(t);
}

bool ReadCharacterInformationNode::OnInitialize() {
  const ReadonlyData& ids = Data();
  // The base class goes first and && stops at the first failure, so one id that isn't found makes
  // the whole initialization fail and leaves the later pointers unset. A new property needs its
  // own Find in this chain, because OnUpdate dereferences the pointers unchecked.
  return AbstractNodeWithAgent::OnInitialize() && Find(_currentAlertState, ids.CurrentAlertStatePropertyId) &&
         Find(_previousAlertState, ids.PreviousAlertStatePropertyId) && Find(_ammoInClip, ids.AmmoInClipPropertyId) &&
         Find(_currentPosition, ids.CurrentPositionPropertyId) &&
         Find(_currentDirection, ids.CurrentDirectionPropertyId) &&
         Find(_currentEyePosition, ids.CurrentEyePositionPropertyId) &&
         Find(_preferredAttackDistance, ids.PreferredAttackDistancePropertyId) &&
         Find(_rangeFightZeroingDistance, ids.RangeFightZeroingDistancePropertyId) &&
         Find(_rangeFightMinDistance, ids.RangeFightMinDistancePropertyId) &&
         Find(_rangeFightMaxDistance, ids.RangeFightMaxDistancePropertyId) &&
         Find(_attackMaxDistance, ids.AttackMaxDistancePropertyId) &&
         Find(_currentAnxietyPowerLevel, ids.CurrentAnxietyPowerLevelPropertyId);
}

NodeState ReadCharacterInformationNode::OnUpdate() {
  const AIAgent& agent = Agent();
  // Position, direction and eye position are copied in the same update, so the three variables
  // describe one moment.
  _currentPosition->Value = core::ToVector3Data(agent.CharacterInfo.Position);
  _currentDirection->Value = core::ToVector3Data(agent.CharacterInfo.Direction);
  _currentEyePosition->Value = core::ToVector3Data(agent.CharacterInfo.EyePosition);
  // WeaponInfo is asked again on each run. Between runs the variables keep the old distances, even
  // if the weapon's values change.
  _preferredAttackDistance->Value = agent.WeaponInfo.PreferredAttackDistance();
  _rangeFightZeroingDistance->Value = agent.WeaponInfo.ZeroingDistance();
  _rangeFightMinDistance->Value = agent.WeaponInfo.MinRangeAttackDistance();
  _rangeFightMaxDistance->Value = agent.WeaponInfo.MaxRangeAttackDistance();
  _attackMaxDistance->Value = agent.WeaponInfo.AttackRange();
  _currentAnxietyPowerLevel->Value = agent.AnxietyInfoObsolete.PowerLevel();
  // The alert states go out as plain integers because the variables are integer properties.
  // Scripts see the numeric value of the id, so renumbering the ids would change what they read.
  _currentAlertState->Value = static_cast<int32_t>(agent.AlertState.CurrentAlertStateId());
  _previousAlertState->Value = static_cast<int32_t>(agent.AlertState.PastAlertStateId());
  _ammoInClip->Value = agent.CharacterInfo.WeaponAmmoInClip;
  return NodeState::Success;
}

// --- WriteCharacterInformationNode

void WriteCharacterInformationNodeData::Describe(engine::TypeBuilder<WriteCharacterInformationNodeData>& t) {
  using Data = WriteCharacterInformationNodeData;
  t.Field("TurnSpeedMultiplierPropertyId", &Data::TurnSpeedMultiplierPropertyId);
  t.Field("AimingIsActivePropertyId", &Data::AimingIsActivePropertyId);
  t.Field("AimDownSightIsActivePropertyId", &Data::AimDownSightIsActivePropertyId);
  t.Field("DoCrouchPropertyId", &Data::DoCrouchPropertyId);
  t.Field("PatrollingPointIndexPropertyId", &Data::PatrollingPointIndexPropertyId);
}

void WriteCharacterInformationNode::Describe(engine::TypeBuilder<WriteCharacterInformationNode>& t) {
  DescribeNode(t);
}

bool WriteCharacterInformationNode::OnInitialize() {
  const ReadonlyData& ids = Data();
  // Same rule as in the reading node: the first failed lookup ends the chain and the result is
  // false.
  return AbstractNodeWithAgent::OnInitialize() && Find(_turnSpeedMultiplier, ids.TurnSpeedMultiplierPropertyId) &&
         Find(_aimingIsActive, ids.AimingIsActivePropertyId) &&
         Find(_aimDownSightIsActive, ids.AimDownSightIsActivePropertyId) && Find(_doCrouch, ids.DoCrouchPropertyId);
}

NodeState WriteCharacterInformationNode::OnUpdate() {
  AIAimingInfo& aiming = Agent().Aiming;
  // The script's values go into the FromProperty fields of the agent. This node only hands them
  // over and doesn't decide how they take effect.
  aiming.TurnSpeedMultiplierFromProperty = _turnSpeedMultiplier->Value;
  aiming.IsActiveFromProperty = _aimingIsActive->Value;
  aiming.IsAimDownSightFromProperty = _aimDownSightIsActive->Value;
  Agent().Inputs.DoCrouchFromProperty = _doCrouch->Value;
  return NodeState::Success;
}

// --- UpdateSettingsNode

void UpdateSettingsNode::Describe(engine::TypeBuilder<UpdateSettingsNode>& t) {
  DescribeNode(t);
}

NodeState UpdateSettingsNode::OnUpdate() {
  // The pointer is null when there is no such component for the entity. The update then writes
  // nothing, but the node still stays active.
  if (auto* settings = Agent().DataSource.World().Get<AIControllerSettings>(Agent().Entity)) {
    // The range is read anew on each update, so a change of the current state's settings arrives
    // with the next one. A range of 0.5 to 1.5 gives a minimum of 0.5 and a maximum of 1.5.
    const core::MinMaxRange& timeout = Agent().CurrentStateSettings().VisionSettings.GrenadeDetectingTimeoutRange;
    settings->GrenadeReactionMinTimeout = timeout.Min;
    settings->GrenadeReactionMaxTimeout = timeout.Max;
  }
  // Running rather than Success keeps the node going, so that the copy is repeated. It doesn't
  // finish by itself.
  return NodeState::Running;
}

}  // namespace ai
