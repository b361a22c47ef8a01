/*
 * Records threats as markers on the agent and uses the influence map to find positions for the
 * bot. The marker nodes write to the agent's InfluenceMapMarkers, which hold one marker per
 * entity. CalculateInfluenceMapNode starts a request that fills the agent's InfluenceMapPath and
 * waits over several updates until it is completed. GetPointFromInfluenceMapNode then copies a
 * point of that path into a script variable, so it needs a finished calculation, while
 * GetPointFromInfluenceMarkerNode reads a position straight from the markers.
 */
#include "ai/nodes/InfluenceMapNodes.h"

#include <algorithm>
#include <cmath>

#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;
using engine::Vec3;

// Links each enum value to the name that the type system knows it by. A new value needs a line
// here as well.
void Describe(engine::TypeBuilder<InfluenceMapMarkerType>& t) {
  t.Value("EnemyCharacter", InfluenceMapMarkerType::EnemyCharacter);
  t.Value("GrenadeThreat", InfluenceMapMarkerType::GrenadeThreat);
}

void Describe(engine::TypeBuilder<InfluenceMapPointType>& t) {
  using Type = InfluenceMapPointType;
  t.Value("Undefined", Type::Undefined);
  t.Value("ShootingPosition", Type::ShootingPosition);
  t.Value("AmbushPosition", Type::AmbushPosition);
  t.Value("CoverForFightPosition", Type::CoverForFightPosition);
  t.Value("RandomPosition", Type::RandomPosition);
  t.Value("CoverForFleePosition", Type::CoverForFleePosition);
  t.Value("CoverForSniperPosition", Type::CoverForSniperPosition);
  t.Value("HideoutPosition", Type::HideoutPosition);
}

// --- CalculateInfluenceMapNode

void CalculateInfluenceMapNodeData::AdditionalInfluenceMapMarkerData::Describe(
    engine::TypeBuilder<AdditionalInfluenceMapMarkerData>& t) {
  t.Field("PointPropertyId", &AdditionalInfluenceMapMarkerData::PointPropertyId);
  t.Field("MarkerType", &AdditionalInfluenceMapMarkerData::MarkerType);
  t.Field("Height", &AdditionalInfluenceMapMarkerData::Height);
}

void CalculateInfluenceMapNodeData::Describe(engine::TypeBuilder<CalculateInfluenceMapNodeData>& t) {
  using Data = CalculateInfluenceMapNodeData;
  t.Field("InfluenceMapPositionPropertyId", &Data::InfluenceMapPositionPropertyId);
  t.Field("InfluenceMapDirectionPropertyId", &Data::InfluenceMapDirectionPropertyId);
  t.Field("InfluenceMapFocusPointPropertyId", &Data::InfluenceMapFocusPointPropertyId);
  t.Field("CoverMinHeightParam", &Data::CoverMinHeightParam);
  t.Field("PointType", &Data::PointType);
  t.Field("CoverHeightMultiplier", &Data::CoverHeightMultiplier);
  t.Field("AllowThroughDoor", &Data::AllowThroughDoor);
  t.Field("IgnoreGuardArea", &Data::IgnoreGuardArea);
  t.Field("ApplyInfluenceMapPath", &Data::ApplyInfluenceMapPath);
  t.Field("AdditionalInfluenceMapMarkers", &Data::AdditionalInfluenceMapMarkers);
}

void CalculateInfluenceMapNode::Describe(engine::TypeBuilder<CalculateInfluenceMapNode>& t) {
  DescribeNode(t);
}

// Position and direction are required, as are the points of all additional markers. The focus
// point and the minimum cover height are optional.
bool CalculateInfluenceMapNode::OnInitialize() {
  const ReadonlyData& data = Data();
  if (!AbstractNodeWithAgent::OnInitialize() || !Find(_position, data.InfluenceMapPositionPropertyId) ||
      !Find(_direction, data.InfluenceMapDirectionPropertyId))
    return false;
  // The result of Find is ignored on purpose of being optional: a focus point that is not found
  // does not make the node fail.
  if (!data.InfluenceMapFocusPointPropertyId.IsEmpty()) Find(_focusPoint, data.InfluenceMapFocusPointPropertyId);
  Resolve(_coverMinHeight, data.CoverMinHeightParam);
  // GetAdditionalMarkers pairs this list with the data by index. Without the clear, a second
  // initialization would append to the old pointers and the two would no longer match.
  _additionalMarkers.clear();
  for (const auto& marker : data.AdditionalInfluenceMapMarkers)
    if (!Find(_additionalMarkers.emplace_back(), marker.PointPropertyId)) return false;
  return true;
}

// Reads the variables once, when the node starts. Changes to them while the request is running
// have no effect on it.
void CalculateInfluenceMapNode::OnStart() {
  AIAgent& agent = Agent();
  _influenceMapRequest = agent.InfluenceMapManager.CalculateInfluenceMap(
      agent, agent.InfluenceMapPath, GetAdditionalMarkers(), Data().PointType, core::ToVector3(_position->Value),
      core::ToVector3(_direction->Value), GetCoverMinHeight(),
      agent.Settings.AllowDoorsOpening && Data().AllowThroughDoor, Data().IgnoreGuardArea,
      _focusPoint ? core::ToVector3(_focusPoint->Value) : Vec3());
}

// These markers go only into the request and are not stored in the agent's InfluenceMapMarkers, so
// later requests don't see them.
std::vector<InfluenceMapMarker> CalculateInfluenceMapNode::GetAdditionalMarkers() const {
  std::vector<InfluenceMapMarker> markers;
  for (size_t i = 0; i < _additionalMarkers.size(); ++i) {
    const auto& data = Data().AdditionalInfluenceMapMarkers[i];
    const Vec3 ground = core::ToVector3(_additionalMarkers[i]->Value);
    markers.push_back({.MarkerType = data.MarkerType,
                       .GroundPosition = ground,
                       .UpperPosition = ground + Vec3::Up() * data.Height,
                       .TickCreated = Agent().DataSource.Tick()});
  }
  return markers;
}

// The multiplier goes first, then the variable, then the eye height itself. With the eyes at y =
// 11.5 and the feet at y = 10, the eye height is 1.5; a multiplier of 0.5 gives 0.75.
float CalculateInfluenceMapNode::GetCoverMinHeight() const {
  const float eyeHeight = Agent().CharacterInfo.EyePosition.y - Agent().CharacterInfo.Position.y;
  if (Data().CoverHeightMultiplier != 0) return eyeHeight * Data().CoverHeightMultiplier;
  return core::BlackboardPropertyExtensions::GetFloatValueOrDefault(_coverMinHeight, eyeHeight);
}

// Returns Running until the request is completed. Error means that there was no request at all,
// Failure that it brought no usable path.
NodeState CalculateInfluenceMapNode::OnUpdate() {
  if (!_influenceMapRequest) return NodeState::Error;
  if (!_influenceMapRequest->IsCompleted()) return NodeState::Running;
  // The path is checked as well as the state, because a request can complete without an error and
  // still leave no valid path.
  if (_influenceMapRequest->State == InfluenceMapRequest::RequestState::Error || !Agent().InfluenceMapPath.IsValid())
    return NodeState::Failure;
  // Without this option the path is only stored in the agent, and the bot keeps its current way.
  if (Data().ApplyInfluenceMapPath) {
    std::vector<Vec3> points;
    Agent().InfluenceMapPath.GetPath(points);
    // Moves only the local copy of the points. InfluenceMapPath keeps its own, so
    // GetPointFromInfluenceMapNode can still read them.
    Agent().MovementInfo.ChangeWay(std::move(points), Agent().CharacterInfo.Position);
  }
  return NodeState::Success;
}

// --- GetPointFromInfluenceMapNode

void Describe(engine::TypeBuilder<GetPointFromInfluenceMapNodeData::NavmeshPathPointType>& t) {
  using Type = GetPointFromInfluenceMapNodeData::NavmeshPathPointType;
  t.Value("FirstPoint", Type::FirstPoint).Value("LastPoint", Type::LastPoint).Value("NextPoint", Type::NextPoint);
}

void GetPointFromInfluenceMapNodeData::Describe(engine::TypeBuilder<GetPointFromInfluenceMapNodeData>& t) {
  t.Field("PointPropertyId", &GetPointFromInfluenceMapNodeData::PointPropertyId);
  t.Field("PointType", &GetPointFromInfluenceMapNodeData::PointType);
}

void GetPointFromInfluenceMapNode::Describe(engine::TypeBuilder<GetPointFromInfluenceMapNode>& t) {
  DescribeNode(t);
}

bool GetPointFromInfluenceMapNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Find(_point, Data().PointPropertyId);
}

NodeState GetPointFromInfluenceMapNode::OnUpdate() {
  using Type = ReadonlyData::NavmeshPathPointType;
  const InfluenceMapPath& path = Agent().InfluenceMapPath;
  // NextPoint is always the second point of the path, however far the bot has come on it.
  const int32_t index = Data().PointType == Type::LastPoint   ? path.PointsCount() - 1
                        : Data().PointType == Type::NextPoint ? 1
                                                              : 0;
  // A path with a single point has no NextPoint: the index 1 is not below the count 1, so the node
  // fails and the variable keeps its old value.
  if (!path.IsValid() || index >= path.PointsCount()) return NodeState::Failure;
  _point->Value = core::ToVector3Data(path.GetPointAt(index));
  return NodeState::Success;
}

// --- GetPointFromInfluenceMarkerNode

void Describe(engine::TypeBuilder<GetPointFromInfluenceMarkerNodeData::InfluenceMarkerType>& t) {
  using Type = GetPointFromInfluenceMarkerNodeData::InfluenceMarkerType;
  t.Value("Latest", Type::Latest).Value("Oldest", Type::Oldest);
}

void Describe(engine::TypeBuilder<GetPointFromInfluenceMarkerNodeData::InfluenceMarkerPositionType>& t) {
  using Type = GetPointFromInfluenceMarkerNodeData::InfluenceMarkerPositionType;
  t.Value("Ground", Type::Ground).Value("Upper", Type::Upper);
}

void GetPointFromInfluenceMarkerNodeData::Describe(engine::TypeBuilder<GetPointFromInfluenceMarkerNodeData>& t) {
  t.Field("PointPropertyId", &GetPointFromInfluenceMarkerNodeData::PointPropertyId);
  t.Field("MarkerType", &GetPointFromInfluenceMarkerNodeData::MarkerType);
  t.Field("MarkerPositionType", &GetPointFromInfluenceMarkerNodeData::MarkerPositionType);
  t.Field("ExpirationDuration", &GetPointFromInfluenceMarkerNodeData::ExpirationDuration);
}

void GetPointFromInfluenceMarkerNode::Describe(engine::TypeBuilder<GetPointFromInfluenceMarkerNode>& t) {
  DescribeNode(t);
}

bool GetPointFromInfluenceMarkerNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Find(_point, Data().PointPropertyId);
}

// Picks one marker by its creation tick, without regard to the type of the threat.
NodeState GetPointFromInfluenceMarkerNode::OnUpdate() {
  const bool isLatest = Data().MarkerType == ReadonlyData::InfluenceMarkerType::Latest;
  const InfluenceMapMarker* choice = nullptr;
  // The comparison is strict, so among markers of the same tick the first one in the map's order
  // stays.
  for (const auto& [entity, marker] : Agent().InfluenceMapMarkers)
    if (!choice || (isLatest ? marker.TickCreated > choice->TickCreated : marker.TickCreated < choice->TickCreated))
      choice = &marker;
  if (!choice) return NodeState::Failure;
  // Only the chosen marker is tested. With Oldest, a limit of 5 seconds and markers aged 2 and 8
  // seconds, the choice is the one aged 8 and the node fails.
  if (Data().ExpirationDuration > 0 &&
      Agent().DataSource.DurationSinceTick(choice->TickCreated) > Data().ExpirationDuration)
    return NodeState::Failure;
  const bool isUpper = Data().MarkerPositionType == ReadonlyData::InfluenceMarkerPositionType::Upper;
  _point->Value = core::ToVector3Data(isUpper ? choice->UpperPosition : choice->GroundPosition);
  return NodeState::Success;
}

// --- Nodes that mark threats

void UpdateInfluenceMapInformationNodeData::Describe(engine::TypeBuilder<UpdateInfluenceMapInformationNodeData>& t) {
  t.Field("LifetimeDuration", &UpdateInfluenceMapInformationNodeData::LifetimeDuration);
}

void AbstractMarkerNode::Describe(engine::TypeBuilder<AbstractMarkerNode>& t) {
  t.Base<AbstractNodeWithAgent>();
}

// Replaces an older marker of the same entity, so each threat has one marker with its latest
// position and a new creation tick. When several nodes mark one entity, the last one to run wins.
void AbstractMarkerNode::SetMarker(engine::Entity entity, InfluenceMapMarkerType type, Vec3 ground, Vec3 upper,
                                   float lifetime) {
  const AIDataSource& source = Agent().DataSource;
  // Rounds up, so a marker lasts at least as long as asked. A lifetime of 0.25 seconds with ticks
  // of 0.1 seconds gives 3 ticks: set in tick 100, it expires in tick 103. The minimum is 1 tick,
  // also for a lifetime of 0 or when the tick interval is 0.
  const float ticks = source.TickInterval() > 0 ? std::ceil(lifetime / source.TickInterval()) : 1;
  Agent().InfluenceMapMarkers[entity] = {.MarkerType = type,
                                         .MarkerEntity = entity,
                                         .GroundPosition = ground,
                                         .UpperPosition = upper,
                                         .TickCreated = source.Tick(),
                                         .TickExpired = source.Tick() + static_cast<uint32_t>(std::max(1.0f, ticks))};
}

void UpdateInfluenceMapEnemiesInformationNode::Describe(
    engine::TypeBuilder<UpdateInfluenceMapEnemiesInformationNode>& t) {
  DescribeNode(t);
}

// Marks every entry of EnemiesList again on each run, which renews the lifetime for as long as the
// enemy is in the list.
NodeState UpdateInfluenceMapEnemiesInformationNode::OnUpdate() {
  for (const auto& [entity, enemy] : Agent().EnemiesList)
    SetMarker(entity, InfluenceMapMarkerType::EnemyCharacter, enemy->Position(), enemy->EyePosition(),
              Data().LifetimeDuration);
  return NodeState::Success;
}

void UpdateInfluenceMapGrenadesInformationNode::Describe(
    engine::TypeBuilder<UpdateInfluenceMapGrenadesInformationNode>& t) {
  DescribeNode(t);
}

NodeState UpdateInfluenceMapGrenadesInformationNode::OnUpdate() {
  // No list of known objects means that there is nothing to mark, which is not a failure.
  if (!Agent().KnownObjects) return NodeState::Success;
  // Objects that the bot has not noticed are left out. The others have no eyes, so the ground and
  // upper positions are the same.
  for (const AIKnownObject& object : *Agent().KnownObjects)
    if (object.IsNoticed())
      SetMarker(object.Entity, InfluenceMapMarkerType::GrenadeThreat, object.Position, object.Position,
                Data().LifetimeDuration);
  return NodeState::Success;
}

void UpdateInfluenceMapImpactsInformationNode::Describe(
    engine::TypeBuilder<UpdateInfluenceMapImpactsInformationNode>& t) {
  DescribeNode(t);
}

// Depends on GatherImpactInfoNode having filled ImpactList. The positions are those stored with
// the hit, and an attacker who hit several times still gets a single marker.
NodeState UpdateInfluenceMapImpactsInformationNode::OnUpdate() {
  for (const ImpactInfo& impact : Agent().ImpactList)
    SetMarker(impact.Assaulter, InfluenceMapMarkerType::EnemyCharacter, impact.AssaulterPosition,
              impact.AssaulterEyePosition, Data().LifetimeDuration);
  return NodeState::Success;
}

}  // namespace ai
