/*
 * Steers a bot along the points in the shared movement info, one turn at a time. Each update first
 * compares the distance moved with the distance expected, and goes on to the next point once the
 * current one is reached. Then it either writes movement inputs or finishes the path. The node
 * returns Success even when the path ends early, so other nodes have to read the outcome from the
 * movement info.
 */
#include "ai/nodes/MoveAlongRouteNode.h"

#include <algorithm>

#include "battle/rules/world/CollisionCasts.h"
#include "engine/base/DetMath.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/physics/CollisionWorld.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/AttributeId.h"

namespace ai {

using core::NodeState;
using engine::Vec3;

static const engine::Logger kLog = engine::Logger::Get("MoveAlongRouteNode");

void MoveAlongRouteNodeData::Describe(engine::TypeBuilder<MoveAlongRouteNodeData>& t) {
  t.Field("CliffHeightThresholdParam", &MoveAlongRouteNodeData::CliffHeightThresholdParam);
  t.Field("MaxSlopeAngle", &MoveAlongRouteNodeData::MaxSlopeAngle);
  t.Field("StuckFactorThreshold", &MoveAlongRouteNodeData::StuckFactorThreshold);
  t.Field("JumpOnStuckDestinationDistance", &MoveAlongRouteNodeData::JumpOnStuckDestinationDistance);
  t.Field("StuckFactorRepeats", &MoveAlongRouteNodeData::StuckFactorRepeats);
}

void MoveAlongRouteNode::Describe(engine::TypeBuilder<MoveAlongRouteNode>& t) {
  DescribeNode(t);
}

bool MoveAlongRouteNode::OnInitialize() {
  // The factor converts degrees to radians. The sine is the rise per metre along the slope: 30
  // degrees give 0.5.
  _slopeAngleMaxHeight = engine::det::Sin(Data().MaxSlopeAngle * 0.017453292f);
  // The cliff threshold is required, because UpdateMoveToPosition reads it without a null check.
  return AbstractNodeWithAgent::OnInitialize() && Resolve(_cliffHeightThreshold, Data().CliffHeightThresholdParam);
}

NodeState MoveAlongRouteNode::OnUpdate() {
  UpdateMoveToPosition();
  // Has to come after the update, which measures the distance moved from the old LastPosition.
  Agent().MovementInfo.LastPosition = Agent().Controller.Position;
  return NodeState::Success;
}

void MoveAlongRouteNode::UpdateMoveToPosition() {
  AIMovementInfo& movement = Agent().MovementInfo;
  const Vec3 position = Agent().Controller.Position;
  // A bot in the air can't be steered here, and its turns don't count towards being stuck.
  if (movement.IsFinished() || !Agent().Controller.IsGroundSupport) {
    movement.LastStuckCount = 0;
    return;
  }
  // Also covers an empty list. CurrentPoint relies on this check, since its access throws for an
  // index outside the list.
  if (!movement.IsPointIndexInsideBounds()) {
    movement.Finish();
    return;
  }
  UpdateMovementState();
  if (movement.IsFinished()) return;
  if (!movement.IsStuck()) {
    // Only a bot that goes down can come to a cliff.
    const bool goesDown = position.y - CurrentPoint().y > _slopeAngleMaxHeight;
    // The ray is cast only if the path goes down, which saves a collision query on level ground.
    if (goesDown && IsCliff(position, Way(), _cliffHeightThreshold->Value)) {
      movement.Finish();
    } else {
      UpdateInputs(false);
    }
  } else if (IsJumpRequired() && !movement.IsJumpOverAlreadyTried) {
    // The first time, the bot gets one jump and a new row of turns to get free. If it is stuck
    // again while the flag is set, the path ends.
    movement.LastStuckCount = 0;
    movement.State = AIMovementInfo::MovementState::InProgress;
    movement.IsJumpOverAlreadyTried = true;
    UpdateInputs(true);
  } else {
    movement.Finish();
  }
}

void MoveAlongRouteNode::UpdateMovementState() {
  AIMovementInfo& movement = Agent().MovementInfo;
  const AIControllerComponent& controller = Agent().Controller;
  const items::AIGlobalSettings& settings = Agent().GlobalSettings;
  const float arriveDistance =
      movement.DoSprint ? settings.DestinationArriveDistanceWhenSprint : settings.DestinationArriveDistance;
  // Reaching a point that has a successor doesn't end the update: the distance moved in this turn
  // still has to be counted.
  if (movement.IsDestinationReached(controller.Position, arriveDistance) && !movement.NextPoint()) return;
  if (engine::Length(controller.InputVelocity) < 0.01f) return;  // a bot that doesn't try to move isn't stuck

  const float moved = engine::Distance(movement.LastPosition, controller.Position);
  movement.DistancePassed += moved;
  const float expected = GetMaxMoveSpeed() * controller.LastMovingSpeedModifier *
                         controller.GetSpeedModifierFromControlMode() * Agent().TurnDuration();
  // At a speed of 5, modifiers of 1 and a turn of 0.1, the bot should move 0.5. If it moves 0.1,
  // the ratio is 0.2, which is slow for a threshold of 0.3. With almost no expected distance the
  // ratio is taken as 1, which also avoids a division by zero.
  const bool isSlow = (expected > 0.001f ? moved / expected : 1) < StuckFactorThreshold();
  // One turn at normal pace starts the count again. With three repeats, the third slow turn in a
  // row makes the bot stuck.
  movement.LastStuckCount = isSlow ? movement.LastStuckCount + 1 : 0;
  const bool isStuck = isSlow && movement.LastStuckCount >= StuckFactorRepeats();
  movement.State = isStuck ? AIMovementInfo::MovementState::Stuck : AIMovementInfo::MovementState::InProgress;
  if (!isStuck) return;
  kLog.Warn(
      "Ai stuck detected! (PlayerId={PlayerId};Position={Position};Destination={Destination};"
      "InputVelocvity={InputVelocity})",
      Agent().PlayerId, controller.Position, movement.DestinationPoint(), controller.InputVelocity);
  movement.LastStuckCount = 0;
}

float MoveAlongRouteNode::GetMaxMoveSpeed() const {
  using items::AttributeId;
  const AIControllerComponent& controller = Agent().Controller;
  // Crouching is tested before sprinting. A missing attribute gives 0, and so an expected distance
  // of 0.
  return Agent().GetAttributeValueOrDefault(controller.IsCrouching()   ? AttributeId::Crouch_MoveSpeed
                                            : controller.IsSprinting() ? AttributeId::Sprint_MoveSpeed
                                                                       : AttributeId::Run_MoveSpeed,
                                            0);
}

bool MoveAlongRouteNode::IsJumpRequired() const {
  const AIAgent& agent = Agent();
  return agent.Settings.AllowJumpOnStuck &&
         engine::Distance(agent.CharacterInfo.Position, agent.MovementInfo.DestinationPoint()) >
             JumpOnStuckDestinationDistance();
}

void MoveAlongRouteNode::UpdateInputs(bool doJump) {
  AIAgent& agent = Agent();
  const Vec3 direction = Way();
  // Sets only the look point, so an active aim keeps its own direction while the bot walks.
  agent.Aiming.SetLookPointFromDirection(direction, agent.CharacterInfo.EyePosition);
  agent.Inputs.MoveDirection = direction;
  agent.Inputs.DoMove = true;
  agent.Inputs.DoSprint = agent.MovementInfo.DoSprint;
  // Keeps a jump that another node, such as MakeJumpNode, has already asked for in this turn.
  agent.Inputs.DoJump = agent.Inputs.DoJump || doJump;
  agent.Inputs.DoStrafe = agent.MovementInfo.DoStrafe;
  agent.Inputs.MoveSpeedModifier *= agent.MovementInfo.MoveSpeedModifier;
}

// Returns whether there is no ground within minHeight below the place a metre ahead.
bool MoveAlongRouteNode::IsCliff(Vec3 position, Vec3 forward, float minHeight) const {
  const Vec3 ahead = position + forward;
  engine::CollisionHit hit;
  // Starts above the bot's height so that rising ground ahead is hit as well. With a slope height
  // of 0.5 and a minHeight of 2, the ray runs from 0.5 above to 2 below.
  return !Agent().DataSource.CollisionWorld().CastRay(ahead + Vec3::Up() * _slopeAngleMaxHeight,
                                                      ahead - Vec3::Up() * minHeight, battle::kMapRay, hit);
}

Vec3 MoveAlongRouteNode::Way() const {
  const Vec3 way = SteeringPoint() - Agent().Controller.Position;
  return engine::NormalizeOrZero(Vec3{way.x, 0, way.z});
}

Vec3 MoveAlongRouteNode::SteeringPoint() const {
  constexpr float kLookAhead = 1.5f;  // about the radius in which a running bot turns
  const AIMovementInfo& movement = Agent().MovementInfo;
  const Vec3 end = CurrentPoint();
  if (movement.NavmeshPointIndex == 0) return end;
  const Vec3 start = movement.PointsList[static_cast<size_t>(movement.NavmeshPointIndex - 1)];
  const float length = engine::Distance(start, end);
  // Short sections are too small for looking ahead. This also keeps two equal points from causing
  // a division by zero.
  if (length < kLookAhead) return end;
  const Vec3 direction = (end - start) / length;
  const float passed = engine::Dot(Agent().Controller.Position - start, direction);
  // For a section from (0, 0, 0) to (10, 0, 0) and a bot at (4, 0, 1), passed is 4 and the target
  // is (5.5, 0, 0), so the bot drifts back to the line. The clamp keeps the target between both
  // ends.
  return start + direction * std::clamp(passed + kLookAhead, 0.0f, length);
}

Vec3 MoveAlongRouteNode::CurrentPoint() const {
  const AIMovementInfo& movement = Agent().MovementInfo;
  return movement.PointsList.at(static_cast<size_t>(movement.NavmeshPointIndex));
}

}  // namespace ai
