/*
 * Tracks whether a bot has left its guard area and publishes the result in two script variables.
 * Each update compares the bot's position with the area, and while it is inside, stores that
 * position as the place to return to. Outside, a clock started on leaving and a widened area
 * decide when the absence is reported.
 */
#include "ai/nodes/UpdateOutOfGuardAreaNode.h"

#include "ai/navigation/AreaManager.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;

void UpdateOutOfGuardAreaNodeData::Describe(engine::TypeBuilder<UpdateOutOfGuardAreaNodeData>& t) {
  t.Field("OutOfGuardAreaPropertyId", &UpdateOutOfGuardAreaNodeData::OutOfGuardAreaPropertyId);
  t.Field("InsideGuardAreaPositionPropertyId", &UpdateOutOfGuardAreaNodeData::InsideGuardAreaPositionPropertyId);
}

void UpdateOutOfGuardAreaNode::Describe(engine::TypeBuilder<UpdateOutOfGuardAreaNode>& t) {
  DescribeNode(t);
}

bool UpdateOutOfGuardAreaNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Resolve(_areaManager) &&
         Find(_outOfGuardArea, Data().OutOfGuardAreaPropertyId) &&
         Find(_insideGuardAreaPosition, Data().InsideGuardAreaPositionPropertyId);
}

NodeState UpdateOutOfGuardAreaNode::OnUpdate() {
  const AIAgent& agent = Agent();
  const engine::Vec3 position = agent.CharacterInfo.Position;
  const bool wasOutOfArea = _isOutOfArea;
  // A bot without a guard area counts as inside.
  _isOutOfArea = agent.GuardAreaEntity && !_areaManager->IsAreaContainsPoint(agent.GuardAreaEntity, position);
  if (!_isOutOfArea) {
    _insideGuardAreaPosition->Value = core::ToVector3Data(position);
    _outOfGuardArea->Value = false;
    return NodeState::Success;
  }
  // Starts the clock only in the turn of leaving; restarting it each turn would keep the stay
  // duration from running out.
  if (!wasOutOfArea) _outOfAreaStartTime = Context().GetTimeSinceStartup();
  // Only ever raises the flag. Coming back into the widened area doesn't lower it, only the area
  // itself does.
  if (IsAwayForTooLong()) _outOfGuardArea->Value = true;
  return NodeState::Success;
}

bool UpdateOutOfGuardAreaNode::IsAwayForTooLong() const {
  const AiGuardAreaSettingsData& settings = Agent().Settings.GuardAreaSettings;
  const float distance = settings.OutOfAreaStayDistance;
  // A stay distance of 0 reports at once. Otherwise the bot may stay in the area widened sideways,
  // but not in height, until the duration is exceeded.
  return distance == 0 || Context().GetTimeSinceStartup() - _outOfAreaStartTime > settings.OutOfAreaStayDuration ||
         !_areaManager->IsExtendedAreaContainsPoint(Agent().GuardAreaEntity, {distance, 0, distance},
                                                    Agent().CharacterInfo.Position);
}

}  // namespace ai
