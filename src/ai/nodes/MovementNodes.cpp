/*
 * Fills, starts, watches and ends the path in the shared movement info, and also covers following
 * a point, jumping and opening doors. A path is built either by StartMovingTheRouteNode, which
 * starts it too, or by SetPathDestinationPoint, after which MoveToPositionNode starts it and waits
 * for its end. Nothing here walks the path: MoveAlongRouteNode does that, and both sides
 * communicate through the movement info. Jumps and doors work through the inputs and buttons of
 * the current turn.
 */
#include "ai/nodes/MovementNodes.h"

#include "battle/rules/world/Doors.h"
#include "battle/rules/world/InteractiveObject.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/AttributeId.h"
#include "items/equipment/Equipment.h"

namespace ai {

using core::NodeState;
using engine::Vec3;
using namespace core::BlackboardPropertyExtensions;

void Describe(engine::TypeBuilder<RoutePathSourceType>& t) {
  using Type = RoutePathSourceType;
  t.Value("NavmeshPath", Type::NavmeshPath).Value("InfluenceMapPath", Type::InfluenceMapPath);
  t.Value("PatrollingPath", Type::PatrollingPath);
}

// --- MoveToPositionNode

void MoveToPositionNodeData::Describe(engine::TypeBuilder<MoveToPositionNodeData>& t) {
  t.Field("InputSpeedMultiplierParam", &MoveToPositionNodeData::InputSpeedMultiplierParam);
  t.Field("DoSprintParam", &MoveToPositionNodeData::DoSprintParam);
  t.Field("DoStrafeParam", &MoveToPositionNodeData::DoStrafeParam);
}

void MoveToPositionNode::Describe(engine::TypeBuilder<MoveToPositionNode>& t) {
  DescribeNode(t);
}

bool MoveToPositionNode::OnInitialize() {
  // All three parameters are optional, so a failed Resolve doesn't matter here.
  Resolve(_inputSpeedMultiplier, Data().InputSpeedMultiplierParam);
  Resolve(_doSprint, Data().DoSprintParam);
  Resolve(_doStrafe, Data().DoStrafeParam);
  return AbstractNodeWithAgent::OnInitialize();
}

void MoveToPositionNode::OnStart() {
  Agent().MovementInfo.Start(GetBooleanValueOrDefault(_doSprint, false), GetBooleanValueOrDefault(_doStrafe, false),
                             GetFloatValueOrDefault(_inputSpeedMultiplier, 1));
}

NodeState MoveToPositionNode::OnUpdate() {
  // Checked on each update, so a change to a state that disables movement makes the node fail
  // midway.
  if (Agent().CurrentStateSettings().MovementDisabled) return NodeState::Failure;
  AIMovementInfo& movement = Agent().MovementInfo;
  // The variables are read again on each update, so a script can change the pace on the way.
  // Without a variable, the current value stays.
  movement.DoSprint = GetBooleanValueOrDefault(_doSprint, movement.DoSprint);
  movement.DoStrafe = GetBooleanValueOrDefault(_doStrafe, movement.DoStrafe);
  movement.MoveSpeedModifier = GetFloatValueOrDefault(_inputSpeedMultiplier, movement.MoveSpeedModifier);
  if (movement.IsMoving()) return NodeState::Running;
  // Finished doesn't have to mean arrived: MoveAlongRouteNode also calls Finish at a cliff or when
  // the bot stays stuck.
  return SuccessIf(movement.IsFinished());
}

// --- StartMovingTheRouteNode, StopMovingNode

void StartMovingTheRouteNodeData::Describe(engine::TypeBuilder<StartMovingTheRouteNodeData>& t) {
  t.Field("PathSourceType", &StartMovingTheRouteNodeData::PathSourceType);
  t.Field("DoSprint", &StartMovingTheRouteNodeData::DoSprint);
  t.Field("DoStrafe", &StartMovingTheRouteNodeData::DoStrafe);
  t.Field("MoveSpeedMultiplier", &StartMovingTheRouteNodeData::MoveSpeedMultiplier);
}

void StartMovingTheRouteNode::Describe(engine::TypeBuilder<StartMovingTheRouteNode>& t) {
  DescribeNode(t);
}

void StartMovingTheRouteNode::OnStart() {
  // Ends the previous path and empties the list before OnUpdate, which only adds points and would
  // otherwise extend the old path.
  Agent().MovementInfo.Finish();
  Agent().MovementInfo.PointsList.clear();
}

NodeState StartMovingTheRouteNode::OnUpdate() {
  AIAgent& agent = Agent();
  if (agent.CurrentStateSettings().MovementDisabled) return NodeState::Failure;
  std::vector<Vec3>& points = agent.MovementInfo.PointsList;
  if (Data().PathSourceType == RoutePathSourceType::NavmeshPath) {
    // Copies the points, so later changes to NavmeshPath don't affect a walk that has begun.
    points.insert(points.end(), agent.NavmeshPath.begin(), agent.NavmeshPath.end());
  } else if (Data().PathSourceType == RoutePathSourceType::InfluenceMapPath) {
    agent.InfluenceMapPath.GetPath(points);
    // Puts the bot's own position in front, so that steering has a line to follow from the start
    // of the first section.
    points.insert(points.begin(), agent.CharacterInfo.Position);
  }
  agent.MovementInfo.Start(Data().DoSprint, Data().DoStrafe, Data().MoveSpeedMultiplier);
  return NodeState::Success;
}

void StopMovingNode::Describe(engine::TypeBuilder<StopMovingNode>& t) {
  DescribeNode(t);
}

NodeState StopMovingNode::OnUpdate() {
  // Ends the movement as well as clearing the points, so a MoveToPositionNode that is waiting for
  // it can notice the end.
  Agent().MovementInfo.Finish();
  Agent().MovementInfo.PointsList.clear();
  return NodeState::Success;
}

// --- SetPathDestinationPoint, SetNavmeshPathPointNode

void SetPathDestinationPointData::Describe(engine::TypeBuilder<SetPathDestinationPointData>& t) {
  t.Field("DestinationPointParam", &SetPathDestinationPointData::DestinationPointParam);
  t.Field("ContinueCurrentPathParam", &SetPathDestinationPointData::ContinueCurrentPathParam);
}

void SetPathDestinationPoint::Describe(engine::TypeBuilder<SetPathDestinationPoint>& t) {
  DescribeNode(t);
}

bool SetPathDestinationPoint::OnInitialize() {
  Resolve(_continueCurrentPath, Data().ContinueCurrentPathParam);
  // The destination is required because OnUpdate reads it unchecked. The flag for continuing is
  // optional and counts as false.
  return AbstractNodeWithAgent::OnInitialize() && Resolve(_destination, Data().DestinationPointParam);
}

NodeState SetPathDestinationPoint::OnUpdate() {
  std::vector<Vec3>& points = Agent().MovementInfo.PointsList;
  // With a list of A and B and a destination C, continuing gives A, B, C. Otherwise the list
  // becomes the bot's position and C. The movement isn't started here.
  if (!GetBooleanValueOrDefault(_continueCurrentPath, false)) points = {Agent().CharacterInfo.Position};
  points.push_back(core::ToVector3(_destination->Value));
  return NodeState::Success;
}

void Describe(engine::TypeBuilder<SetNavmeshPathPointNodeData::NavmeshPathPointType>& t) {
  using Type = SetNavmeshPathPointNodeData::NavmeshPathPointType;
  t.Value("FirstPoint", Type::FirstPoint).Value("LastPoint", Type::LastPoint);
}

void SetNavmeshPathPointNodeData::Describe(engine::TypeBuilder<SetNavmeshPathPointNodeData>& t) {
  t.Field("PointParam", &SetNavmeshPathPointNodeData::PointParam);
  t.Field("PointType", &SetNavmeshPathPointNodeData::PointType);
}

void SetNavmeshPathPointNode::Describe(engine::TypeBuilder<SetNavmeshPathPointNode>& t) {
  DescribeNode(t);
}

bool SetNavmeshPathPointNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Resolve(_point, Data().PointParam);
}

NodeState SetNavmeshPathPointNode::OnUpdate() {
  std::vector<Vec3>& points = Agent().MovementInfo.PointsList;
  // Taking the first or last element of an empty vector is undefined behavior, so this check has
  // to come first. With a single point, both types change the same one.
  if (points.empty()) return NodeState::Failure;
  switch (Data().PointType) {
    case ReadonlyData::NavmeshPathPointType::FirstPoint:
      points.front() = core::ToVector3(_point->Value);
      return NodeState::Success;
    case ReadonlyData::NavmeshPathPointType::LastPoint:
      points.back() = core::ToVector3(_point->Value);
      return NodeState::Success;
  }
  return NodeState::Failure;
}

// --- KeepDistanceToPointNode

void KeepDistanceToPointNodeData::Describe(engine::TypeBuilder<KeepDistanceToPointNodeData>& t) {
  t.Field("PointParam", &KeepDistanceToPointNodeData::PointParam);
  t.Field("FollowingDistanceParam", &KeepDistanceToPointNodeData::FollowingDistanceParam);
  t.Field("SpeedControlDistanceParam", &KeepDistanceToPointNodeData::SpeedControlDistanceParam);
  t.Field("OutputVelocityParam", &KeepDistanceToPointNodeData::OutputVelocityParam);
}

void KeepDistanceToPointNode::Describe(engine::TypeBuilder<KeepDistanceToPointNode>& t) {
  DescribeNode(t);
}

bool KeepDistanceToPointNode::OnInitialize() {
  const ReadonlyData& data = Data();
  // All four variables are required, since the methods below use them without null checks.
  return AbstractNodeWithAgent::OnInitialize() && Resolve(_point, data.PointParam) &&
         Resolve(_followingDistance, data.FollowingDistanceParam) &&
         Resolve(_speedControlDistance, data.SpeedControlDistanceParam) &&
         Find(_outputVelocity, data.OutputVelocityParam._data.PropertyId);
}

void KeepDistanceToPointNode::OnStart() {
  // Sets a fresh starting point for measuring speed. Otherwise the first update would compare the
  // point with its position in an earlier run.
  _previousPointPosition = core::ToVector3(_point->Value);
  _pointSpeed = 0;
  _lastUpdateTick = Agent().DataSource.Tick();
}

NodeState KeepDistanceToPointNode::OnUpdate() {
  const Vec3 point = core::ToVector3(_point->Value);
  const AIDataSource& source = Agent().DataSource;
  // Counts the ticks that have really passed, so the speed stays right if updates skip some. Three
  // ticks of 0.05 make 0.15, and a point that moved 0.6 meanwhile has a speed of 4.
  const float seconds = static_cast<float>(source.Tick() - _lastUpdateTick) * source.TickInterval();
  // No time has passed if the update falls in the same tick as the start. The speed is then 0
  // instead of the result of a division by zero.
  _pointSpeed = seconds > 0 ? engine::Distance(_previousPointPosition, point) / seconds : 0;
  _previousPointPosition = point;
  _lastUpdateTick = source.Tick();
  // The output is a fraction of the run speed, not a speed in itself: 1 means running at full
  // speed.
  _outputVelocity->Value = GetSpeed(engine::Distance(Agent().CharacterInfo.Position, point));
  return NodeState::Running;
}

float KeepDistanceToPointNode::GetSpeed(float distance) const {
  using items::AttributeId;
  const float controlled = _speedControlDistance->Value;
  const float following = _followingDistance->Value;
  const float runSpeed = Agent().GetAttributeValueOrDefault(AttributeId::Run_MoveSpeed, 0);
  // Beyond the control distance the bot catches up at full speed. The second test protects the
  // divisions by runSpeed below.
  if (distance > controlled || !(runSpeed > 0)) return 1;
  if (distance > following) {
    const float share = controlled - following > 0 ? (distance - following) / (controlled - following) : 0;
    // Blends from the point's speed to the run speed. With distances of 2 and 6, a bot at 3, a
    // point speed of 2 and a run speed of 5, share is 0.25 and the result is 2.75 / 5 = 0.55.
    return (_pointSpeed + share * (runSpeed - _pointSpeed)) / runSpeed;
  }
  const float baseSpeed = Agent().GetAttributeBaseValueOrDefault(AttributeId::Run_MoveSpeed, 0);
  // Inside the following distance the bot no longer catches up, and a point at rest gives 0. With
  // base and run speed both 5 and a point speed of 2, the result is 0.4, the value that the blend
  // above approaches at this boundary.
  return (baseSpeed / runSpeed) * (_pointSpeed / runSpeed);
}

// --- MakeJumpNode

void MakeJumpNode::Describe(engine::TypeBuilder<MakeJumpNode>& t) {
  DescribeNode(t);
}

NodeState MakeJumpNode::OnUpdate() {
  // Only sets the request. Whether the character can jump at the moment isn't checked here.
  Agent().Inputs.DoJump = true;
  return NodeState::Success;
}

// --- OpenDoorNode

void OpenDoorNodeData::Describe(engine::TypeBuilder<OpenDoorNodeData>& t) {
  t.Field("InteractionTimeout", &OpenDoorNodeData::InteractionTimeout);
  t.Field("InteractionMaxDistance", &OpenDoorNodeData::InteractionMaxDistance);
}

void OpenDoorNode::Describe(engine::TypeBuilder<OpenDoorNode>& t) {
  DescribeNode(t);
}

NodeState OpenDoorNode::OnUpdate() {
  AIAgent& agent = Agent();
  const float now = Context().GetTimeSinceStartup();
  // The cheap tests come first, because CanOpen may have to go through the bot's items. A failed
  // attempt doesn't restart the timeout.
  if (!agent.Settings.AllowDoorsOpening || now - _lastInteractionTime < Data().InteractionTimeout ||
      !CanOpen(agent.Controller.LookingAtInteractiveObject))
    return NodeState::Failure;
  agent.Buttons->Add({battle::Buttons::Action, 0});
  _lastInteractionTime = now;
  // Stops the bot for this turn. MoveAlongRouteNode sets DoMove again, so this node has to run
  // after it in the turn. Success means that the action was sent, not that the door is open.
  agent.Inputs.DoMove = agent.Inputs.DoSprint = false;
  return NodeState::Success;
}

bool OpenDoorNode::CanOpen(engine::Entity doorEntity) const {
  const engine::World& world = Agent().DataSource.World();
  const auto* door = world.Get<battle::Door>(doorEntity);
  const auto* object = world.Get<battle::InteractiveObject>(doorEntity);
  // Rejects entities that aren't interactive doors, and doors that are open already, on which the
  // bot would waste its action.
  if (!door || !object || object->CurrentStateId == door->OpenStateId) return false;
  // An empty id means that the door needs no key. Otherwise a carried item with the same template
  // is enough, whichever copy it is.
  if (!door->KeyTemplateId.IsEmpty()) {
    std::vector<items::Item*> carried;
    Agent().Equipment.GatherItems(carried, true);
    const auto isKey = [door](const items::Item* item) { return item->TemplateId() == door->KeyTemplateId; };
    if (std::ranges::none_of(carried, isKey)) return false;
  }
  // The distance is checked last, and has to be strictly below the limit.
  return engine::Distance(Agent().CharacterInfo.Position, engine::PoseOf(world, doorEntity).position) <
         Data().InteractionMaxDistance;
}

}  // namespace ai
