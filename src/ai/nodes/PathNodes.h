#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "ai/nodes/MovementNodes.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"

// Nodes that read points of a bot's paths: the navigation mesh path, the patrol path, and the current movement.
namespace ai {

class NavmeshManager;
struct NavmeshPath;

struct AddNavmeshPathPointNodeData {
  ENGINE_RECORD(AddNavmeshPathPointNodeData)
  core::BlackboardPropertyParam<core::Vector3Property> PointParam;
};

// Appends a point to the path on which the bot moves.
class AddNavmeshPathPointNode final : public AgentNode<AddNavmeshPathPointNode, AddNavmeshPathPointNodeData> {
 public:
  ENGINE_TYPE(AddNavmeshPathPointNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const core::Vector3Property* _point = nullptr;
};

struct CalculateNavmeshPathNodeData {
  ENGINE_RECORD(CalculateNavmeshPathNodeData)
  core::UniqueId SourcePointPropertyId;
  core::UniqueId TargetPointPropertyId;
  bool ApplyNavmeshPath = false;  // also starts to use the path for the bot's movement
};

// Finds a path between two points, which takes some turns.
class CalculateNavmeshPathNode final : public AgentNode<CalculateNavmeshPathNode, CalculateNavmeshPathNodeData> {
 public:
  ENGINE_TYPE(CalculateNavmeshPathNode)

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  void OnStop() override;
  core::NodeState OnUpdate() override;

 private:
  NavmeshManager* _navmeshManager = nullptr;
  const core::Vector3Property* _sourcePoint = nullptr;
  const core::Vector3Property* _targetPoint = nullptr;
  std::shared_ptr<NavmeshPath> _navmeshPath;  // set during the search
};

struct GetPointFromNavmeshNodeData {
  ENGINE_RECORD(GetPointFromNavmeshNodeData)
  core::UniqueId PointPropertyId;
};

// Returns a random point of the whole map.
class GetPointFromNavmeshNode final : public AgentNode<GetPointFromNavmeshNode, GetPointFromNavmeshNodeData> {
 public:
  ENGINE_TYPE(GetPointFromNavmeshNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  const NavmeshManager* _navmeshManager = nullptr;
  core::Vector3Property* _point = nullptr;
};

struct GetPointFromNavmeshPathNodeData {
  ENGINE_RECORD(GetPointFromNavmeshPathNodeData)

  enum class NavmeshPathPointType : int32_t { NextPoint = 0, LastPoint = 1, MaxDistance = 2, Middle = 3 };
  friend void Describe(engine::TypeBuilder<NavmeshPathPointType>& t);

  core::UniqueId PointPropertyId;
  NavmeshPathPointType PointType = NavmeshPathPointType::NextPoint;
  float MaxDistance = 0;  // in metres along the path
};

class GetPointFromNavmeshPathNode final
    : public AgentNode<GetPointFromNavmeshPathNode, GetPointFromNavmeshPathNodeData> {
 public:
  ENGINE_TYPE(GetPointFromNavmeshPathNode)

  // Beyond the end of the path, returns the second last corner.
  static engine::Vec3 GetPointAtDistance(const std::vector<engine::Vec3>& corners, float distance);

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  core::Vector3Property* _point = nullptr;
};

// --- Patrols

struct GetNextPatrollingPointIndexNodeData {
  ENGINE_RECORD(GetNextPatrollingPointIndexNodeData)

  enum class IndexSelectionType : int32_t { NextPoint = 0, PreviousPoint = 1, RandomPoint = 2 };
  friend void Describe(engine::TypeBuilder<IndexSelectionType>& t);

  core::UniqueId IndexPropertyId;
  core::UniqueId PreviousIndexPropertyId;
  IndexSelectionType SelectionType = IndexSelectionType::NextPoint;
};

// Chooses the waypoint after the previously chosen one. A random waypoint always differs from the previous one.
class GetNextPatrollingPointIndexNode final
    : public AgentNode<GetNextPatrollingPointIndexNode, GetNextPatrollingPointIndexNodeData> {
 public:
  ENGINE_TYPE(GetNextPatrollingPointIndexNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  core::IntegerProperty* _pointIndex = nullptr;
  core::IntegerProperty* _previousIndex = nullptr;
};

struct GetPointFromPatrollingPathNodeData {
  ENGINE_RECORD(GetPointFromPatrollingPathNodeData)

  enum class PatrollingPathPointType : int32_t { FirstPoint = 0, LastPoint = 1, Random = 2, Specific = 3 };
  friend void Describe(engine::TypeBuilder<PatrollingPathPointType>& t);

  core::UniqueId PositionPropertyId;
  PatrollingPathPointType PointType = PatrollingPathPointType::FirstPoint;
  core::UniqueId PatrollingPointIndexPropertyId;  // for Specific
};

class GetPointFromPatrollingPathNode final
    : public AgentNode<GetPointFromPatrollingPathNode, GetPointFromPatrollingPathNodeData> {
 public:
  ENGINE_TYPE(GetPointFromPatrollingPathNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  int32_t ChooseIndex(int32_t count) const;  // -1: no waypoint

  core::Vector3Property* _position = nullptr;
  const core::IntegerProperty* _patrollingPointIndex = nullptr;
};

struct GetPointFromPatrollingRandomViewpointNodeData {
  ENGINE_RECORD(GetPointFromPatrollingRandomViewpointNodeData)
  core::UniqueId PointPropertyId;
  core::UniqueId PointIndexPropertyId;  // the variable with the waypoint's index
  bool ExcludePreviousResult = false;
};

// Returns a point to look at from a waypoint.
class GetPointFromPatrollingRandomViewpointNode final
    : public AgentNode<GetPointFromPatrollingRandomViewpointNode, GetPointFromPatrollingRandomViewpointNodeData> {
 public:
  ENGINE_TYPE(GetPointFromPatrollingRandomViewpointNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  core::Vector3Property* _point = nullptr;
  const core::IntegerProperty* _pointIndex = nullptr;
  int32_t _previousIndex = 0;
};

struct GetRandomIndexFromPathNodeData {
  ENGINE_RECORD(GetRandomIndexFromPathNodeData)
  core::UniqueId ResultPropertyId;
  RoutePathSourceType PathSourceType = RoutePathSourceType::NavmeshPath;
  bool ExcludePreviousResult = false;
};

class GetRandomIndexFromPathNode final : public AgentNode<GetRandomIndexFromPathNode, GetRandomIndexFromPathNodeData> {
 public:
  ENGINE_TYPE(GetRandomIndexFromPathNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  int32_t PointsCount() const;

  core::IntegerProperty* _result = nullptr;
  int32_t _previousResult = 0;
};

}  // namespace ai
