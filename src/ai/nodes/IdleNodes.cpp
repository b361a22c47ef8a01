/*
 * Brings a bot into an idle state, holds it there while it is calm, and brings it out again. Two
 * nodes enter the state: StartIdleStateNode derives the animation from the controller's
 * DefaultIdleState, EnterIdleStateNode takes it from its own data. Both may start a continuous
 * operation in the character state, which LeaveIdleState later has to end. UpdateIdleStateNode
 * runs in between and reports by Failure that the calm is over.
 */
#include "ai/nodes/IdleNodes.h"

#include <cmath>

#include "engine/base/Numeric.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using battle::CharacterBase;
using core::NodeState;

// --- LeaveIdleStateNode

void LeaveIdleStateNode::Describe(engine::TypeBuilder<LeaveIdleStateNode>& t) {
  DescribeNode(t);
}

void LeaveIdleStateNode::LeaveIdleState(AIAgent& agent) {
  // A running operation is ended through its closing action, and the item set for it is removed
  // first. Without such an operation, resetting the interaction is enough.
  if (agent.CharacterState.Action == CharacterBase::Action::PerformingContinuousOperation) {
    agent.CharacterState.ActiveItemTemplateId = {};
    agent.CharacterState.SetAction(CharacterBase::Action::AfterContinuousOperation, agent.DataSource.Tick(), 0);
  } else {
    agent.CharacterState.ResetInteractionState();
  }
  agent.Controller.State = AIState::None;
  agent.Controller.CurrentIdleState = AiIdleState::Default;
}

NodeState LeaveIdleStateNode::OnUpdate() {
  LeaveIdleState(Agent());
  return NodeState::Success;
}

// --- StartIdleStateNode

void StartIdleStateNode::Describe(engine::TypeBuilder<StartIdleStateNode>& t) {
  DescribeNode(t);
}

bool StartIdleStateNode::OnInitialize() {
  // OnUpdate writes through this pointer without a check, so the node can't start without the
  // property.
  return AbstractNodeWithAgent::OnInitialize() &&
         Find(_canChangeWeaponInIdleState, BlackboardPropertyId().CanChangeWeaponInIdleState);
}

// Translates an idle state into animation values and permissions. The generator is passed by
// value, so the draw for Repair doesn't advance the caller's.
bool StartIdleStateNode::TrySetInteractionTypeFromIdleState(AiIdleState idleState, engine::Xorshift32 random,
                                                            InteractionType& result) {
  constexpr uint32_t kRepairAnimations = 6;
  switch (idleState) {
    case AiIdleState::HeadHit:
      result = {4, 0, true, false, false};
      return true;
    case AiIdleState::MindStuck:
      result = {4, 1, true, false, false};
      return true;
    case AiIdleState::Dissect:
      result = {2, 0, true, false, false};
      return true;
    case AiIdleState::Repair:
      result = {3, static_cast<int32_t>(random.NextIndex(kRepairAnimations)), true, false, false};
      return true;
    // The result equals that of the default case, but true lets the bot become idle without a
    // chosen animation. An unknown state returns false, and OnUpdate then fails before it has
    // changed the agent.
    case AiIdleState::DoNothing:
      result = {};
      return true;
    case AiIdleState::ShelterIdle:
      result = {5, 0, true, true, false};
      return true;
    default:
      result = {};
      return false;
  }
}

NodeState StartIdleStateNode::OnUpdate() {
  AIAgent& agent = Agent();
  AIControllerComponent& controller = agent.Controller;
  InteractionType type;
  if (!TrySetInteractionTypeFromIdleState(controller.DefaultIdleState, agent.GetRandom(), type))
    return NodeState::Failure;
  controller.CanLookAtEnemyInIdle = type.CanLookAtThreat;
  controller.State = AIState::Idle;
  controller.CurrentIdleState = controller.DefaultIdleState;
  // Passed on through the blackboard, where other nodes can read whether the weapon may be changed
  // in this state.
  _canChangeWeaponInIdleState->Value = type.CanChangeWeapon;
  if (type.PlaysInteraction) {
    battle::CharacterState& character = agent.CharacterState;
    character.InteractionAnimationType = type.AnimationType;
    character.InteractionAnimationParam1 = type.AnimationParam1;
    character.ActiveItemTemplateId = controller.IdleItemTemplateId;
    character.SetAction(CharacterBase::Action::PerformingContinuousOperation, agent.DataSource.Tick(), 0);
  }
  // Makes the bot look in the direction in which it was spawned, whatever it was aiming at before.
  agent.Aiming.SetLookPointFromRotation(controller.SpawnRotation, agent.CharacterInfo.EyePosition);
  return NodeState::Success;
}

// --- EnterIdleStateNode

void EnterIdleStateNodeData::Describe(engine::TypeBuilder<EnterIdleStateNodeData>& t) {
  t.Field("AnimationType", &EnterIdleStateNodeData::AnimationType);
  t.Field("AnimationParam1", &EnterIdleStateNodeData::AnimationParam1);
  t.Field("IsInteraction", &EnterIdleStateNodeData::IsInteraction);
  t.Field("ActiveItemTemplateId", &EnterIdleStateNodeData::ActiveItemTemplateId);
}

void EnterIdleStateNode::Describe(engine::TypeBuilder<EnterIdleStateNode>& t) {
  DescribeNode(t);
}

NodeState EnterIdleStateNode::OnUpdate() {
  AIAgent& agent = Agent();
  battle::CharacterState& character = agent.CharacterState;
  agent.Controller.State = AIState::Idle;
  // Values below 1 all become -1: 0 gives -1, while 3 stays 3.
  character.InteractionAnimationType = Data().AnimationType < 1 ? -1 : Data().AnimationType;
  // Picks a random whole number from the range. From 0 to 3, a draw of 0.5 gives 1.5 and so 1; the
  // upper end comes up only if the draw reaches 1. Rounding down first matters for negative
  // values: -0.5 becomes -1, not 0.
  character.InteractionAnimationParam1 =
      engine::TruncToInt32(std::floor(Data().AnimationParam1.Lerp01(agent.GetRandom().NextFloat())));
  character.ActiveItemTemplateId = Data().ActiveItemTemplateId;
  // Otherwise the animation values and the item are still stored, but the current action goes on.
  if (Data().IsInteraction)
    character.SetAction(CharacterBase::Action::PerformingContinuousOperation, agent.DataSource.Tick(), 0);
  return NodeState::Success;
}

// --- UpdateIdleStateNode

void UpdateIdleStateNodeData::Describe(engine::TypeBuilder<UpdateIdleStateNodeData>& t) {
  t.Field("HackForShelterEnabled", &UpdateIdleStateNodeData::HackForShelterEnabled);
}

void UpdateIdleStateNode::Describe(engine::TypeBuilder<UpdateIdleStateNode>& t) {
  DescribeNode(t);
}

NodeState UpdateIdleStateNode::OnUpdate() {
  AIAgent& agent = Agent();
  // Puts the operation back if the action has become None in the meantime. The field is set
  // directly, so unlike with SetAction no tick is passed for a new start.
  if (Data().HackForShelterEnabled && agent.CharacterState.Action == CharacterBase::Action::None)
    agent.CharacterState.Action = CharacterBase::Action::PerformingContinuousOperation;
  agent.Aiming.SetLookPointFromRotation(agent.Controller.SpawnRotation, agent.CharacterInfo.EyePosition);
  // This node never succeeds: it runs as long as the bot is calm, and Failure is its normal end.
  return agent.CurrentAlertStateId == AiAlertStateId::Calm ? NodeState::Running : NodeState::Failure;
}

}  // namespace ai
