/*
 * Nodes that calculate, extend and sample a bot's paths and patrols, and hand results to other
 * nodes through blackboard variables and the shared agent. CalculateNavmeshPathNode stores its
 * corners in Agent().NavmeshPath, where the nodes that pick a point or an index from that path
 * read them. The movement follows a separate list, MovementInfo.PointsList, so a calculated path
 * isn't walked until it is applied. On patrols, one node writes a waypoint index, and others can
 * turn that index into a position or a viewpoint. OnInitialize binds the variables and OnUpdate
 * does the work; when it returns Failure, the output variable keeps its old value.
 */
#include "ai/nodes/PathNodes.h"

#include "ai/navigation/NavmeshManager.h"
#include "core/random/RandomUtils.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;
using core::RandomUtils;
using engine::Vec3;

// --- AddNavmeshPathPointNode

void AddNavmeshPathPointNodeData::Describe(engine::TypeBuilder<AddNavmeshPathPointNodeData>& t) {
  t.Field("PointParam", &AddNavmeshPathPointNodeData::PointParam);
}

void AddNavmeshPathPointNode::Describe(engine::TypeBuilder<AddNavmeshPathPointNode>& t) {
  DescribeNode(t);
}

// The base class goes first, and && stops at the first failed step, so the parameter is resolved
// only for a node whose base is ready.
bool AddNavmeshPathPointNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Resolve(_point, Data().PointParam);
}

// Extends only the movement's list. Agent().NavmeshPath stays as it was, so
// GetPointFromNavmeshPathNode still returns the old end for LastPoint. Each run appends again,
// even if the same point is already there.
NodeState AddNavmeshPathPointNode::OnUpdate() {
  Agent().MovementInfo.PointsList.push_back(core::ToVector3(_point->Value));
  return NodeState::Success;
}

// --- CalculateNavmeshPathNode

void CalculateNavmeshPathNodeData::Describe(engine::TypeBuilder<CalculateNavmeshPathNodeData>& t) {
  t.Field("SourcePointPropertyId", &CalculateNavmeshPathNodeData::SourcePointPropertyId);
  t.Field("TargetPointPropertyId", &CalculateNavmeshPathNodeData::TargetPointPropertyId);
  t.Field("ApplyNavmeshPath", &CalculateNavmeshPathNodeData::ApplyNavmeshPath);
}

void CalculateNavmeshPathNode::Describe(engine::TypeBuilder<CalculateNavmeshPathNode>& t) {
  DescribeNode(t);
}

bool CalculateNavmeshPathNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Resolve(_navmeshManager) &&
         Find(_sourcePoint, Data().SourcePointPropertyId) && Find(_targetPoint, Data().TargetPointPropertyId);
}

// Only sends the request; OnUpdate polls it on later updates. The two points are read once here,
// so a variable that changes during the search doesn't affect the result.
void CalculateNavmeshPathNode::OnStart() {
  _navmeshPath = _navmeshManager->RequestNavmeshPath(
      core::ToVector3(_sourcePoint->Value), core::ToVector3(_targetPoint->Value),
      Agent().GlobalSettings.CompatibleNavigationLayers, Agent().Settings.NavMeshAgentIndex);
}

// Ends the node's use of the request. The null check covers a start that got no request, and the
// reset makes an update without a new OnStart return Error instead of reading an old result.
void CalculateNavmeshPathNode::OnStop() {
  if (_navmeshPath) _navmeshPath->Release();
  _navmeshPath.reset();
}

// Returns Error when there is no request at all and Failure when the search itself failed. In both
// cases the agent keeps its previous path, because NavmeshPath is written only after all the
// checks.
NodeState CalculateNavmeshPathNode::OnUpdate() {
  if (!_navmeshPath) return NodeState::Error;
  // Must come before the checks below: the state and the corners are used only once the request is
  // completed.
  if (!_navmeshPath->IsCompleted()) return NodeState::Running;
  if (_navmeshPath->State == NavmeshPath::RequestState::Error) return NodeState::Failure;
  Agent().NavmeshPath = _navmeshPath->Corners;
  // Without this flag the path is only stored for other nodes to read, and the current movement
  // goes on unchanged. ChangeWay also gets the bot's present position, which may differ from the
  // source point of the search.
  if (Data().ApplyNavmeshPath) Agent().MovementInfo.ChangeWay(Agent().NavmeshPath, Agent().CharacterInfo.Position);
  return NodeState::Success;
}

// --- GetPointFromNavmeshNode

void GetPointFromNavmeshNodeData::Describe(engine::TypeBuilder<GetPointFromNavmeshNodeData>& t) {
  t.Field("PointPropertyId", &GetPointFromNavmeshNodeData::PointPropertyId);
}

void GetPointFromNavmeshNode::Describe(engine::TypeBuilder<GetPointFromNavmeshNode>& t) {
  DescribeNode(t);
}

bool GetPointFromNavmeshNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Resolve(_navmeshManager) && Find(_point, Data().PointPropertyId);
}

NodeState GetPointFromNavmeshNode::OnUpdate() {
  Vec3 point;
  // The variable is written only after a point was found, so a failed attempt never puts the
  // default point into it.
  if (!_navmeshManager->TryGetRandomPoint(point)) return NodeState::Failure;
  _point->Value = core::ToVector3Data(point);
  return NodeState::Success;
}

// --- GetPointFromNavmeshPathNode

void Describe(engine::TypeBuilder<GetPointFromNavmeshPathNodeData::NavmeshPathPointType>& t) {
  using Type = GetPointFromNavmeshPathNodeData::NavmeshPathPointType;
  t.Value("NextPoint", Type::NextPoint).Value("LastPoint", Type::LastPoint);
  t.Value("MaxDistance", Type::MaxDistance).Value("Middle", Type::Middle);
}

void GetPointFromNavmeshPathNodeData::Describe(engine::TypeBuilder<GetPointFromNavmeshPathNodeData>& t) {
  t.Field("PointPropertyId", &GetPointFromNavmeshPathNodeData::PointPropertyId);
  t.Field("PointType", &GetPointFromNavmeshPathNodeData::PointType);
  t.Field("MaxDistance", &GetPointFromNavmeshPathNodeData::MaxDistance);
}

void GetPointFromNavmeshPathNode::Describe(engine::TypeBuilder<GetPointFromNavmeshPathNode>& t) {
  DescribeNode(t);
}

bool GetPointFromNavmeshPathNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Find(_point, Data().PointPropertyId);
}

// Reads the stored path and changes neither it nor the movement. Each mode picks one point, and
// the variable is written in a single place after the switch.
NodeState GetPointFromNavmeshPathNode::OnUpdate() {
  using Type = ReadonlyData::NavmeshPathPointType;
  const std::vector<Vec3>& corners = Agent().NavmeshPath;
  const AIMovementInfo& movement = Agent().MovementInfo;
  // At least two corners are needed: NextPoint reads corner 1, and GetPointAtDistance falls back
  // to the second last corner.
  if (corners.size() < 2) return NodeState::Failure;
  Vec3 point;
  switch (Data().PointType) {
    case Type::NextPoint: {
      // The movement counts as following this path when it is active and its list has as many
      // points as there are corners; the coordinates aren't compared. If an extra point was
      // appended to the movement, the counts differ and corner 1 is used.
      const bool isWalkingIt = movement.IsMoving() && movement.PointsList.size() == corners.size();
      // Corner 0 is the start of the path, so corner 1 is the first one to walk to.
      point = corners.at(isWalkingIt ? static_cast<size_t>(movement.NavmeshPointIndex) : 1);
      break;
    }
    case Type::LastPoint:
      point = corners.back();
      break;
    case Type::MaxDistance:
      point = GetPointAtDistance(corners, Data().MaxDistance);
      break;
    // Middle means half of the walking length, not the middle corner. Segments of 2 and 8 metres
    // give a length of 10, so the point lies 5 metres along the path, which is 3 metres into the
    // second segment.
    case Type::Middle: {
      float length = 0;
      for (size_t i = 1; i < corners.size(); ++i) length += engine::Distance(corners[i - 1], corners[i]);
      point = GetPointAtDistance(corners, length * 0.5f);
      break;
    }
    // A value outside the enum ends here, before the variable is written.
    default:
      return NodeState::Failure;
  }
  _point->Value = core::ToVector3Data(point);
  return NodeState::Success;
}

// Walks the segments and adds up their lengths until the next one would pass the distance, then
// goes the remaining part along that segment. For segments of 3 and 4 metres and a distance of 5,
// the first is skipped, passed becomes 3, and the result is 2 metres beyond the second corner.
// Needs at least two corners, which OnUpdate checks.
Vec3 GetPointFromNavmeshPathNode::GetPointAtDistance(const std::vector<Vec3>& corners, float distance) {
  float passed = 0;
  for (size_t i = 1; i < corners.size(); ++i) {
    const Vec3 way = corners[i] - corners[i - 1];
    const float length = engine::Length(way);
    // The comparison is strict, so a distance equal to the whole length also takes the fallback
    // after the loop. Segments of zero length have no direction and are skipped.
    if (length > 0 && passed + length > distance)
      return corners[i - 1] + engine::NormalizeOrZero(way) * (distance - passed);
    passed += length;
  }
  return corners.at(corners.size() - 2);
}

// --- GetNextPatrollingPointIndexNode

void Describe(engine::TypeBuilder<GetNextPatrollingPointIndexNodeData::IndexSelectionType>& t) {
  using Type = GetNextPatrollingPointIndexNodeData::IndexSelectionType;
  t.Value("NextPoint", Type::NextPoint).Value("PreviousPoint", Type::PreviousPoint);
  t.Value("RandomPoint", Type::RandomPoint);
}

void GetNextPatrollingPointIndexNodeData::Describe(engine::TypeBuilder<GetNextPatrollingPointIndexNodeData>& t) {
  t.Field("IndexPropertyId", &GetNextPatrollingPointIndexNodeData::IndexPropertyId);
  t.Field("PreviousIndexPropertyId", &GetNextPatrollingPointIndexNodeData::PreviousIndexPropertyId);
  t.Field("SelectionType", &GetNextPatrollingPointIndexNodeData::SelectionType);
}

void GetNextPatrollingPointIndexNode::Describe(engine::TypeBuilder<GetNextPatrollingPointIndexNode>& t) {
  DescribeNode(t);
}

bool GetNextPatrollingPointIndexNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Find(_pointIndex, Data().IndexPropertyId) &&
         Find(_previousIndex, Data().PreviousIndexPropertyId);
}

// Steps from the previous index and stores the choice in both variables, so the next run goes on
// from it.
NodeState GetNextPatrollingPointIndexNode::OnUpdate() {
  using Type = ReadonlyData::IndexSelectionType;
  const int32_t count = Agent().PatrollingInfo.PointsCount();
  if (count == 0) return NodeState::Failure;
  // With one waypoint there is no other to choose, and the previous index isn't updated.
  if (count == 1) {
    _pointIndex->Value = 0;
    return NodeState::Success;
  }
  // A copy, taken before index is written through its reference. The step therefore stays correct
  // even if both ids name the same variable.
  const int32_t previous = _previousIndex->Value;
  int32_t& index = _pointIndex->Value;
  switch (Data().SelectionType) {
    case Type::NextPoint:
      // Wraps at the end: with 4 waypoints, 3 is followed by 0.
      index = (previous + 1) % count;
      break;
    case Type::PreviousPoint:
      // Adding count first keeps the value from going negative, since % in C++ keeps the sign.
      // With 4 waypoints, 0 gives (4 + 0 - 1) % 4 = 3.
      index = (count + previous - 1) % count;
      break;
    case Type::RandomPoint:
      index = RandomUtils::Next(count - 1);
      // Moves on by one instead of drawing again, which needs no loop and, with two or more
      // waypoints, always gives another index. With 4 waypoints and a previous index of 1, a drawn
      // 1 becomes 2.
      if (index == previous) index = (index + 1) % count;
      break;
  }
  _previousIndex->Value = index;
  return NodeState::Success;
}

// --- GetPointFromPatrollingPathNode

void Describe(engine::TypeBuilder<GetPointFromPatrollingPathNodeData::PatrollingPathPointType>& t) {
  using Type = GetPointFromPatrollingPathNodeData::PatrollingPathPointType;
  t.Value("FirstPoint", Type::FirstPoint).Value("LastPoint", Type::LastPoint);
  t.Value("Random", Type::Random).Value("Specific", Type::Specific);
}

void GetPointFromPatrollingPathNodeData::Describe(engine::TypeBuilder<GetPointFromPatrollingPathNodeData>& t) {
  t.Field("PositionPropertyId", &GetPointFromPatrollingPathNodeData::PositionPropertyId);
  t.Field("PointType", &GetPointFromPatrollingPathNodeData::PointType);
  t.Field("PatrollingPointIndexPropertyId", &GetPointFromPatrollingPathNodeData::PatrollingPointIndexPropertyId);
}

void GetPointFromPatrollingPathNode::Describe(engine::TypeBuilder<GetPointFromPatrollingPathNode>& t) {
  DescribeNode(t);
}

bool GetPointFromPatrollingPathNode::OnInitialize() {
  // The index variable is optional, so its lookup doesn't decide the result. Without it, the
  // Specific mode gets -1 from ChooseIndex and the node fails on update.
  if (!Data().PatrollingPointIndexPropertyId.IsEmpty())
    Find(_patrollingPointIndex, Data().PatrollingPointIndexPropertyId);
  return AbstractNodeWithAgent::OnInitialize() && Find(_position, Data().PositionPropertyId);
}

int32_t GetPointFromPatrollingPathNode::ChooseIndex(int32_t count) const {
  using Type = ReadonlyData::PatrollingPathPointType;
  switch (Data().PointType) {
    case Type::FirstPoint:
      return 0;
    case Type::LastPoint:
      return count - 1;
    case Type::Random:
      // A single waypoint gives index 0 without a random draw.
      return count < 2 ? 0 : RandomUtils::Next(count - 1);
    case Type::Specific:
      return _patrollingPointIndex ? _patrollingPointIndex->Value : -1;
  }
  return -1;
}

NodeState GetPointFromPatrollingPathNode::OnUpdate() {
  const AIPatrollingInfo& patrol = Agent().PatrollingInfo;
  if (patrol.PointsCount() == 0) return NodeState::Failure;
  const int32_t index = ChooseIndex(patrol.PointsCount());
  // Catches both the -1 of ChooseIndex and a Specific index that doesn't fit this patrol: with 5
  // waypoints, 0 to 4 pass and 5 fails.
  if (index < 0 || index >= patrol.PointsCount()) return NodeState::Failure;
  _position->Value = core::ToVector3Data(patrol.GetPosition(index));
  return NodeState::Success;
}

// --- GetPointFromPatrollingRandomViewpointNode

void GetPointFromPatrollingRandomViewpointNodeData::Describe(
    engine::TypeBuilder<GetPointFromPatrollingRandomViewpointNodeData>& t) {
  t.Field("PointPropertyId", &GetPointFromPatrollingRandomViewpointNodeData::PointPropertyId);
  t.Field("PointIndexPropertyId", &GetPointFromPatrollingRandomViewpointNodeData::PointIndexPropertyId);
  t.Field("ExcludePreviousResult", &GetPointFromPatrollingRandomViewpointNodeData::ExcludePreviousResult);
}

void GetPointFromPatrollingRandomViewpointNode::Describe(
    engine::TypeBuilder<GetPointFromPatrollingRandomViewpointNode>& t) {
  DescribeNode(t);
}

bool GetPointFromPatrollingRandomViewpointNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Find(_point, Data().PointPropertyId) &&
         Find(_pointIndex, Data().PointIndexPropertyId);
}

NodeState GetPointFromPatrollingRandomViewpointNode::OnUpdate() {
  const AIPatrollingInfo& patrol = Agent().PatrollingInfo;
  const int32_t waypoint = _pointIndex->Value;
  // The index comes from a variable that other nodes can write, so it is checked against the
  // current patrol before use.
  if (waypoint < 0 || waypoint >= patrol.PointsCount()) return NodeState::Failure;
  const int32_t count = patrol.GetViewpointsCount(waypoint);
  if (count == 0) return NodeState::Failure;
  int32_t index = 0;
  if (count > 1) {
    index = RandomUtils::Next(count);
    // The previous index is kept in the node and not per waypoint, so it is also compared after
    // the waypoint has changed.
    if (Data().ExcludePreviousResult && index == _previousIndex) index = (index + 1) % count;
    _previousIndex = index;
  }
  _point->Value = core::ToVector3Data(patrol.GetViewpoint(waypoint, index));
  return NodeState::Success;
}

// --- GetRandomIndexFromPathNode

void GetRandomIndexFromPathNodeData::Describe(engine::TypeBuilder<GetRandomIndexFromPathNodeData>& t) {
  t.Field("ResultPropertyId", &GetRandomIndexFromPathNodeData::ResultPropertyId);
  t.Field("PathSourceType", &GetRandomIndexFromPathNodeData::PathSourceType);
  t.Field("ExcludePreviousResult", &GetRandomIndexFromPathNodeData::ExcludePreviousResult);
}

void GetRandomIndexFromPathNode::Describe(engine::TypeBuilder<GetRandomIndexFromPathNode>& t) {
  DescribeNode(t);
}

bool GetRandomIndexFromPathNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Find(_result, Data().ResultPropertyId);
}

// An unlisted source counts as empty, which makes OnUpdate return Failure.
int32_t GetRandomIndexFromPathNode::PointsCount() const {
  switch (Data().PathSourceType) {
    case RoutePathSourceType::NavmeshPath:
      return static_cast<int32_t>(Agent().NavmeshPath.size());
    case RoutePathSourceType::InfluenceMapPath:
      return Agent().InfluenceMapPath.PointsCount();
    case RoutePathSourceType::PatrollingPath:
      return Agent().PatrollingInfo.PointsCount();
  }
  return 0;
}

NodeState GetRandomIndexFromPathNode::OnUpdate() {
  const int32_t count = PointsCount();
  if (count == 0) return NodeState::Failure;
  int32_t result = 0;
  // A path with one point always gives 0, even with ExcludePreviousResult, and leaves the
  // remembered result alone.
  if (count > 1) {
    result = RandomUtils::Next(count - 1);
    // Steps to the neighbour and wraps at the end, so the result stays a valid index and differs
    // from the last one.
    if (Data().ExcludePreviousResult && result == _previousResult) result = (result + 1) % count;
    _previousResult = result;
  }
  _result->Value = result;
  return NodeState::Success;
}

}  // namespace ai
