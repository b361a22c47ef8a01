/*
 * Carries a bot's aiming and movement decisions over into controller inputs and button presses.
 * The accuracy node updates the shared aiming info, including IsBlocked. The aiming node reads
 * that flag to choose DoAimDownSight and sets the look direction, and the buttons node then
 * compares DoAimDownSight with the real state of the controller. In any other order, a node would
 * work with values from the turn before. All three keep returning Running, so they go on until
 * they are stopped.
 */
#include "ai/nodes/InputNodes.h"

#include <algorithm>

#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;

// --- UpdateAimingAccuracyNode

void UpdateAimingAccuracyNode::Describe(engine::TypeBuilder<UpdateAimingAccuracyNode>& t) {
  DescribeNode(t);
}

NodeState UpdateAimingAccuracyNode::OnUpdate() {
  AIAimingInfo& aiming = Agent().Aiming;
  const AIEnemyInfo* target = Agent().EnemyInfo.get();
  // The distance part is refreshed on every update, even while the bot doesn't aim. The heated
  // part changes gradually below.
  aiming.DistanceAccuracy = GetAccuracyDistanceMultiplier();
  if (target && !target->BehindObstacle && aiming.IsActive()) {
    aiming.IsBlocked = IsAimingBlocked();
    if (!aiming.IsBlocked) {
      HeatUpAccuracy();
      return NodeState::Running;
    }
  }
  CoolDownAccuracy();
  return NodeState::Running;
}

float UpdateAimingAccuracyNode::GetAccuracyDistanceMultiplier() const {
  const AIEnemyInfo* target = Agent().EnemyInfo.get();
  if (!target) return 0;
  const AISettingsData::RangeFightSettingsData& settings = Agent().Settings.RangeFightSettings;
  // The subtraction reverses the distance's multiplier: if GetMultiplier gives 0.25, Lerp01 gets
  // 0.75.
  return settings.AccuracyMultiplierRange.Lerp01(1 - settings.AccuracyDistanceRange.GetMultiplier(target->Distance));
}

bool UpdateAimingAccuracyNode::IsAimingBlocked() const {
  const AIAgent& agent = Agent();
  // A weapon without active settings counts as blocked too, so accuracy can't heat up without
  // them.
  return agent.Controller.IsFireBlocked || agent.CharacterInfo.IsDisarmed || agent.CharacterInfo.IsWeaponChanging ||
         !agent.WeaponInfo.ActiveSettings();
}

// Heating up and cooling down take their whole time only from one end of the range to the other. They get faster
// towards the end.
void UpdateAimingAccuracyNode::HeatUpAccuracy() {
  const AiWeaponHandlingSettings* settings = Agent().WeaponInfo.ActiveSettings();
  if (!settings) return;
  const core::MinMaxRange range = Agent().GetRangeAttackAccuracyRange();
  float& accuracy = Agent().Aiming.HeatedAccuracy;
  const float current = std::max(accuracy, range.Min);
  // An empty range counts as done, which avoids a division by zero and sets the accuracy straight
  // to Max.
  const float done = range.GetRange() > 0 ? (current - range.Min) / range.GetRange() : 1;
  const float time = (1 - done) * settings->AimingSettings.HeatTime;
  const float step = Agent().TurnDuration();
  // With a range of 0.2 to 0.8, a HeatTime of 2, an accuracy of 0.5 and a turn of 0.1, half is
  // done, time is 1, and the accuracy rises by 0.06 to 0.56. From 0.2 the same turn would add just
  // 0.03.
  accuracy = time > 0 ? std::min(current + range.GetRange() / time * step, range.Max) : range.Max;
}

void UpdateAimingAccuracyNode::CoolDownAccuracy() {
  const AiWeaponHandlingSettings* settings = Agent().WeaponInfo.ActiveSettings();
  if (!settings) return;
  const core::MinMaxRange range = Agent().GetRangeAttackAccuracyRange();
  float& accuracy = Agent().Aiming.HeatedAccuracy;
  const float current = std::max(accuracy, range.Min);
  const float left = range.GetRange() > 0 ? (current - range.Min) / range.GetRange() : 1;
  const float time = left * settings->AimingSettings.CoolTime;
  const float step = Agent().TurnDuration();
  // The mirror image of heating: with the same numbers and a CoolTime of 2, 0.5 falls to 0.44. At
  // Min nothing is left, so time is 0 and the accuracy stays there.
  accuracy = time > 0 ? std::max(current - range.GetRange() / time * step, range.Min) : range.Min;
}

// --- UpdateAimingInputNode

void UpdateAimingInputNode::Describe(engine::TypeBuilder<UpdateAimingInputNode>& t) {
  DescribeNode(t);
}

NodeState UpdateAimingInputNode::OnUpdate() {
  const AIAimingInfo& aiming = Agent().Aiming;
  AIControllerInputs& inputs = Agent().Inputs;
  inputs.DoAimDownSight = aiming.IsActive() && aiming.IsAimDownSight() && IsAimDownSightPossible();
  // While aiming is active, the aim point wins over the look point, so a bot can walk one way and
  // aim another.
  const engine::Vec3 point = aiming.IsActive() ? aiming.AimPoint : aiming.LookPoint;
  inputs.LookDirection = engine::Normalize(point - Agent().CharacterInfo.EyePosition);
  return NodeState::Running;
}

bool UpdateAimingInputNode::IsAimDownSightPossible() const {
  const AIWeaponInfo& weapon = Agent().WeaponInfo;
  return weapon.IsAimDownSightSupported() && !weapon.IsAimDownSightDisabled() && !Agent().Aiming.IsBlocked;
}

// --- UpdateButtonsInputNode

void UpdateButtonsInputNode::Describe(engine::TypeBuilder<UpdateButtonsInputNode>& t) {
  DescribeNode(t);
}

NodeState UpdateButtonsInputNode::OnUpdate() {
  PressButtons();
  AIControllerInputs& inputs = Agent().Inputs;
  const AiMovementSettingsData& settings = Agent().CurrentStateSettings().MovementSettings;
  inputs.TurnAroundSpeedMultiplier = settings.TurnAroundSpeedMultiplier * Agent().Aiming.TurnSpeedMultiplier();
  inputs.ChangeDirectionSpeedMultiplier = settings.ChangeDirectionSpeedMultiplier;
  // Scales the modifier instead of setting it, because MoveAlongRouteNode has already multiplied
  // the path's own factor into it: 0.5 from the path and 0.8 from here give 0.4. The choice
  // depends on whether the controller really aims down sight, not on whether the bot wants to.
  inputs.MoveSpeedModifier *=
      Agent().Controller.IsAimDownSight() ? settings.AdsMovementSpeedMultiplier : settings.MovementSpeedMultiplier;
  inputs.SideWalkAngleThreshold = settings.SideWalkAngleThreshold;
  inputs.SideWalkMaxInputSpeed = settings.SideWalkMaxInputSpeed;
  inputs.BackWalkAngleThreshold = settings.BackWalkAngleThreshold;
  inputs.BackWalkMaxInputSpeed = settings.BackWalkMaxInputSpeed;
  return NodeState::Running;
}

void UpdateButtonsInputNode::PressButtons() {
  using Keys = battle::Buttons::Keys;
  AIAgent& agent = Agent();
  const AIControllerInputs& inputs = agent.Inputs;
  const AIControllerComponent& controller = agent.Controller;
  // Firing and reloading come before the sprint branch, which returns early, so a sprint doesn't
  // suppress them.
  if (inputs.DoAttack) agent.PressButton(Keys::Fire);
  if (inputs.DoReload) agent.PressButton(Keys::Reload);
  // Each press switches aiming or crouching on or off. Characters can't sprint before both are off.
  if (inputs.DoSprint) {
    if (controller.IsAimDownSight()) {
      agent.PressButton(Keys::AimingState);
    } else if (controller.IsCrouching()) {
      agent.PressButton(Keys::Crouch);
    }
    // Leaves out the comparisons below, which could press the same switch again and undo the press
    // above. At most one switch is pressed per call, so a bot that both aims and crouches needs
    // two turns.
    return;
  }
  // A press is needed only where the wanted and the real state differ. Pressing while they agree
  // would switch the state away from what the bot wants.
  if ((inputs.DoCrouch || inputs.DoCrouchFromProperty) != controller.IsCrouching()) agent.PressButton(Keys::Crouch);
  if (controller.IsAimDownSight() != inputs.DoAimDownSight) agent.PressButton(Keys::AimingState);
}

}  // namespace ai
