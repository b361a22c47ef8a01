#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"

// Nodes that decide where a bot moves. They change the path in AIMovementInfo; MoveAlongRouteNode moves the bot.
namespace ai {

// All parameters are optional.
struct MoveToPositionNodeData {
  ENGINE_RECORD(MoveToPositionNodeData)
  core::BlackboardPropertyParam<core::FloatProperty> InputSpeedMultiplierParam;
  core::BlackboardPropertyParam<core::BooleanProperty> DoSprintParam;
  core::BlackboardPropertyParam<core::BooleanProperty> DoStrafeParam;
};

// Moves to the end of the prepared path. Fails when the bot is stuck, or can't move in its alert state.
class MoveToPositionNode final : public AgentNode<MoveToPositionNode, MoveToPositionNodeData> {
 public:
  ENGINE_TYPE(MoveToPositionNode)

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  core::NodeState OnUpdate() override;

 private:
  const core::FloatProperty* _inputSpeedMultiplier = nullptr;
  const core::BooleanProperty* _doSprint = nullptr;
  const core::BooleanProperty* _doStrafe = nullptr;
};

// The source of a path.
enum class RoutePathSourceType : int32_t { NavmeshPath = 0, InfluenceMapPath = 1, PatrollingPath = 2 };
void Describe(engine::TypeBuilder<RoutePathSourceType>& t);

struct StartMovingTheRouteNodeData {
  ENGINE_RECORD(StartMovingTheRouteNodeData)
  RoutePathSourceType PathSourceType = RoutePathSourceType::NavmeshPath;  // PatrollingPath isn't supported
  bool DoSprint = false;
  bool DoStrafe = false;
  float MoveSpeedMultiplier = 0;
};

// Starts moving on the last calculated path, and doesn't wait for the end.
class StartMovingTheRouteNode final : public AgentNode<StartMovingTheRouteNode, StartMovingTheRouteNodeData> {
 public:
  ENGINE_TYPE(StartMovingTheRouteNode)

 protected:
  void OnStart() override;
  core::NodeState OnUpdate() override;
};

class StopMovingNode final : public AgentNode<StopMovingNode> {
 public:
  ENGINE_TYPE(StopMovingNode)

 protected:
  core::NodeState OnUpdate() override;
};

struct SetPathDestinationPointData {
  ENGINE_RECORD(SetPathDestinationPointData)
  core::BlackboardPropertyParam<core::Vector3Property> DestinationPointParam;
  core::BlackboardPropertyParam<core::BooleanProperty> ContinueCurrentPathParam;  // optional
};

// Makes a straight path to the point, from the bot or from the end of its current path. Doesn't start the movement.
class SetPathDestinationPoint final : public AgentNode<SetPathDestinationPoint, SetPathDestinationPointData> {
 public:
  ENGINE_TYPE(SetPathDestinationPoint)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const core::Vector3Property* _destination = nullptr;
  const core::BooleanProperty* _continueCurrentPath = nullptr;
};

struct SetNavmeshPathPointNodeData {
  ENGINE_RECORD(SetNavmeshPathPointNodeData)

  enum class NavmeshPathPointType : int32_t { FirstPoint = 0, LastPoint = 1 };
  friend void Describe(engine::TypeBuilder<NavmeshPathPointType>& t);

  core::BlackboardPropertyParam<core::Vector3Property> PointParam;
  NavmeshPathPointType PointType = NavmeshPathPointType::FirstPoint;
};

// Replaces the first or the last point of the path.
class SetNavmeshPathPointNode final : public AgentNode<SetNavmeshPathPointNode, SetNavmeshPathPointNodeData> {
 public:
  ENGINE_TYPE(SetNavmeshPathPointNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const core::Vector3Property* _point = nullptr;
};

struct KeepDistanceToPointNodeData {
  ENGINE_RECORD(KeepDistanceToPointNodeData)
  core::BlackboardPropertyParam<core::Vector3Property> PointParam;
  core::BlackboardPropertyParam<core::FloatProperty> FollowingDistanceParam;
  core::BlackboardPropertyParam<core::FloatProperty> SpeedControlDistanceParam;  // beyond this distance the bot runs
  core::BlackboardPropertyParam<core::FloatProperty> OutputVelocityParam;        // the variable for the resulting speed
};

// Calculates the speed for following a character, as a fraction of the running speed: nearby, adapts to the character.
class KeepDistanceToPointNode final : public AgentNode<KeepDistanceToPointNode, KeepDistanceToPointNodeData> {
 public:
  ENGINE_TYPE(KeepDistanceToPointNode)

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  core::NodeState OnUpdate() override;

 private:
  float GetSpeed(float distance) const;

  const core::Vector3Property* _point = nullptr;
  const core::FloatProperty* _followingDistance = nullptr;
  const core::FloatProperty* _speedControlDistance = nullptr;
  core::FloatProperty* _outputVelocity = nullptr;
  engine::Vec3 _previousPointPosition;
  uint32_t _lastUpdateTick = 0;
  float _pointSpeed = 0;
};

class MakeJumpNode final : public AgentNode<MakeJumpNode> {
 public:
  ENGINE_TYPE(MakeJumpNode)

 protected:
  core::NodeState OnUpdate() override;
};

struct OpenDoorNodeData {
  ENGINE_RECORD(OpenDoorNodeData)
  float InteractionTimeout = 0;      // minimum time between two doors
  float InteractionMaxDistance = 0;  // metres
};

// Opens the door in front of the bot, if the bot has the key.
class OpenDoorNode final : public AgentNode<OpenDoorNode, OpenDoorNodeData> {
 public:
  ENGINE_TYPE(OpenDoorNode)

 protected:
  core::NodeState OnUpdate() override;

 private:
  bool CanOpen(engine::Entity door) const;

  float _lastInteractionTime = 0;
};

}  // namespace ai
