/*
 * Nodes that manage the areas a bot suspects, all of which work on the shared list
 * Agent().SuspectAreasList. One node adds areas with a limited lifetime, another picks a point
 * inside a chosen area, and a third disables areas that count as investigated. Disabling leaves an
 * area in the list; UpdateSuspectAreasNode later erases those that are no longer enabled, so it
 * has to run regularly to keep the list short.
 */
#include "ai/nodes/SuspectAreaNodes.h"

#include "core/random/RandomUtils.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;
using engine::Vec3;

// --- AddSuspectAreaNode, ClearSuspectAreasNode

void AddSuspectAreaNodeData::Describe(engine::TypeBuilder<AddSuspectAreaNodeData>& t) {
  t.Field("PositionPropertyId", &AddSuspectAreaNodeData::PositionPropertyId);
  t.Field("Settings", &AddSuspectAreaNodeData::Settings);
  t.Field("LifetimeDuration", &AddSuspectAreaNodeData::LifetimeDuration);
}

void AddSuspectAreaNode::Describe(engine::TypeBuilder<AddSuspectAreaNode>& t) {
  DescribeNode(t);
}

bool AddSuspectAreaNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Find(_position, Data().PositionPropertyId);
}

// The lifetime starts at the current tick. Each run adds a new area without looking for one at the
// same place, so repeated runs pile up areas until they are erased.
NodeState AddSuspectAreaNode::OnUpdate() {
  const core::LifeTime lifeTime{Agent().DataSource.Tick(), Data().LifetimeDuration};
  Agent().SuspectAreasList.push_back(
      std::make_shared<CustomSuspectArea>(Data().Settings, lifeTime, core::ToVector3(_position->Value)));
  return NodeState::Success;
}

void ClearSuspectAreasNode::Describe(engine::TypeBuilder<ClearSuspectAreasNode>& t) {
  DescribeNode(t);
}

NodeState ClearSuspectAreasNode::OnUpdate() {
  // Drops only the list's shared pointers; an area still held elsewhere lives on.
  Agent().SuspectAreasList.clear();
  return NodeState::Success;
}

// --- GetPointFromSuspectAreaNode

void Describe(engine::TypeBuilder<AreaSelectionType>& t) {
  t.Value("Dangerous", AreaSelectionType::Dangerous).Value("Latest", AreaSelectionType::Latest);
}

void GetPointFromSuspectAreaNodeData::Describe(engine::TypeBuilder<GetPointFromSuspectAreaNodeData>& t) {
  t.Field("PointPropertyId", &GetPointFromSuspectAreaNodeData::PointPropertyId);
  t.Field("AreaSelectionType", &GetPointFromSuspectAreaNodeData::AreaSelectionType);
}

void GetPointFromSuspectAreaNode::Describe(engine::TypeBuilder<GetPointFromSuspectAreaNode>& t) {
  DescribeNode(t);
}

bool GetPointFromSuspectAreaNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Find(_point, Data().PointPropertyId);
}

// The random factors are drawn once per start, and OnUpdate only reads them. Further updates after
// the same start keep the same relative spot, even if another area is chosen.
void GetPointFromSuspectAreaNode::OnStart() {
  _angleFactor = static_cast<float>(core::RandomUtils::NextDouble());
  _distanceFactor = static_cast<float>(core::RandomUtils::NextDouble());
}

NodeState GetPointFromSuspectAreaNode::OnUpdate() {
  // Any value other than Latest selects the dangerous area.
  const auto area = Data().AreaSelectionType == AreaSelectionType::Latest
                        ? AbstractSuspectAreaExtensions::FindLatestArea(Agent().SuspectAreasList)
                        : Agent().FindDangerousArea();
  // No matching area, for example with an empty list, gives Failure and leaves the variable
  // unchanged.
  if (!area) return NodeState::Failure;
  _point->Value = core::ToVector3Data(area->GetPointInArea(_angleFactor, _distanceFactor));
  return NodeState::Success;
}

// --- UpdateSuspectAreasNode

void UpdateSuspectAreasNodeData::Describe(engine::TypeBuilder<UpdateSuspectAreasNodeData>& t) {
  t.Field("CleanupSuspectAreaWhenInvestigatedOnlyParam",
          &UpdateSuspectAreasNodeData::CleanupSuspectAreaWhenInvestigatedOnlyParam);
}

void UpdateSuspectAreasNode::Describe(engine::TypeBuilder<UpdateSuspectAreasNode>& t) {
  DescribeNode(t);
}

bool UpdateSuspectAreasNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() &&
         Resolve(_cleanupSuspectAreaWhenInvestigatedOnly, Data().CleanupSuspectAreaWhenInvestigatedOnlyParam);
}

NodeState UpdateSuspectAreasNode::OnUpdate() {
  const AIDataSource& source = Agent().DataSource;
  // The predicate returns true for areas to erase. Enabled areas go when their lifetime is over or
  // the bot comes closer than their radius: with a radius of 5 metres, a bot at 4 metres clears
  // the area and a bot at exactly 5 doesn't.
  std::erase_if(Agent().SuspectAreasList, [&](const auto& area) {
    // Disabled areas are always erased. With the flag set, enabled ones always stay, so neither
    // age nor the bot's presence removes them.
    if (!area->Enabled || _cleanupSuspectAreaWhenInvestigatedOnly->Value) return !area->Enabled;
    return !area->LifeTime.IsAlive(source.Tick(), source.TickInterval()) ||
           engine::Distance(Agent().CharacterInfo.Position, area->Position) < area->AreaRadius();
  });
  return NodeState::Success;
}

// --- SetSuspectAreaInvestigatedNode

void Describe(engine::TypeBuilder<SetSuspectAreaInvestigatedNodeData::InvestigatedAreas>& t) {
  using Type = SetSuspectAreaInvestigatedNodeData::InvestigatedAreas;
  t.Value("ByPosition", Type::ByPosition).Value("Dangerous", Type::Dangerous).Value("Latest", Type::Latest);
}

void SetSuspectAreaInvestigatedNodeData::Describe(engine::TypeBuilder<SetSuspectAreaInvestigatedNodeData>& t) {
  t.Field("SelectionType", &SetSuspectAreaInvestigatedNodeData::SelectionType);
  t.Field("PointPropertyId", &SetSuspectAreaInvestigatedNodeData::PointPropertyId);
  t.Field("AffectRadiusParam", &SetSuspectAreaInvestigatedNodeData::AffectRadiusParam);
}

void SetSuspectAreaInvestigatedNode::Describe(engine::TypeBuilder<SetSuspectAreaInvestigatedNode>& t) {
  DescribeNode(t);
}

// The point and the radius are both optional here, so their lookups don't decide the result.
// OnUpdate reports a missing point, and only when ByPosition needs it.
bool SetSuspectAreaInvestigatedNode::OnInitialize() {
  if (!Data().PointPropertyId.IsEmpty()) Find(_point, Data().PointPropertyId);
  Resolve(_radius, Data().AffectRadiusParam);
  return AbstractNodeWithAgent::OnInitialize();
}

NodeState SetSuspectAreaInvestigatedNode::OnUpdate() {
  using Type = ReadonlyData::InvestigatedAreas;
  if (Data().SelectionType == Type::ByPosition) {
    if (!_point) return NodeState::Error;
    DisableAreasAt(core::ToVector3(_point->Value));
    return NodeState::Success;
  }
  const auto area = Data().SelectionType == Type::Latest
                        ? AbstractSuspectAreaExtensions::FindLatestArea(Agent().SuspectAreasList)
                        : Agent().FindDangerousArea();
  // Having no area to mark isn't a failure, so a sequence can go on when the list is already
  // empty.
  if (area) area->Disable();
  return NodeState::Success;
}

// Disables each area whose circle overlaps the circle around the point. With a radius of 2 and an
// area radius of 5, an area 6 metres away is disabled (6 - 2 < 5), and one 7 metres away isn't.
// The list isn't changed during the loop.
void SetSuspectAreaInvestigatedNode::DisableAreasAt(Vec3 point) const {
  // Without a radius, only areas that contain the point itself are disabled.
  const float radius = core::BlackboardPropertyExtensions::GetFloatValueOrDefault(_radius, 0);
  for (const auto& area : Agent().SuspectAreasList) {
    const Vec3 way = area->Position - point;
    // Only x and z count, so a point on another floor above or below the area also matches.
    if (engine::Length(engine::Vec2{way.x, way.z}) - radius < area->AreaRadius()) area->Disable();
  }
}

}  // namespace ai
