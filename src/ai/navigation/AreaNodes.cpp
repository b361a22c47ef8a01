/*
 * Connects scripts to the area queries. The nodes resolve the area manager and their variables in
 * OnInitialize, then read the current values on every update, so a script may change the point or
 * the area in between. The answer of the manager becomes Success or Failure.
 */
#include "ai/navigation/AreaNodes.h"

#include "ai/navigation/AreaManager.h"
#include "battle/raid/scripting/ScriptEntities.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;

void CheckPointInsideAreaNodeData::Describe(engine::TypeBuilder<CheckPointInsideAreaNodeData>& t) {
  t.Field("PointPropertyId", &CheckPointInsideAreaNodeData::PointPropertyId);
  t.Field("AreaEntityPropertyId", &CheckPointInsideAreaNodeData::AreaEntityPropertyId);
  t.Field("SuccessOnEntityNotExists", &CheckPointInsideAreaNodeData::SuccessOnEntityNotExists);
}

void CheckPointInsideAreaNode::Describe(engine::TypeBuilder<CheckPointInsideAreaNode>& t) {
  DescribeNode(t);
}

bool CheckPointInsideAreaNode::OnInitialize() {
  // OnUpdate uses these pointers without a check, so initialization must fail when one of them
  // can't be resolved.
  return Resolve(_areaManager) && Resolve(_point, Data().PointPropertyId) &&
         Resolve(_areaEntity, Data().AreaEntityPropertyId);
}

NodeState CheckPointInsideAreaNode::OnUpdate() {
  const engine::Entity area = battle::ToEntity(_areaEntity->Value);
  // Covers just the null entity. An entity that is no area goes on to the manager, which answers
  // false, so the node fails; so does a null one when the flag is off.
  if (!area && Data().SuccessOnEntityNotExists) return NodeState::Success;
  return _areaManager->IsAreaContainsPoint(area, core::ToVector3(_point->Value)) ? NodeState::Success
                                                                                 : NodeState::Failure;
}

void GetRandomPointFromAreaNodeData::Describe(engine::TypeBuilder<GetRandomPointFromAreaNodeData>& t) {
  t.Field("PointPropertyId", &GetRandomPointFromAreaNodeData::PointPropertyId);
  t.Field("AreaEntityPropertyId", &GetRandomPointFromAreaNodeData::AreaEntityPropertyId);
}

void GetRandomPointFromAreaNode::Describe(engine::TypeBuilder<GetRandomPointFromAreaNode>& t) {
  DescribeNode(t);
}

bool GetRandomPointFromAreaNode::OnInitialize() {
  return Resolve(_areaManager) && Resolve(_point, Data().PointPropertyId) &&
         Resolve(_areaEntity, Data().AreaEntityPropertyId);
}

NodeState GetRandomPointFromAreaNode::OnUpdate() {
  engine::Vec3 point;
  // The result goes to a local first, so on failure the script variable keeps its old value.
  if (!_areaManager->TryGetRandomPointInsideArea(battle::ToEntity(_areaEntity->Value), point))
    return NodeState::Failure;
  _point->Value = core::ToVector3Data(point);
  return NodeState::Success;
}

}  // namespace ai
