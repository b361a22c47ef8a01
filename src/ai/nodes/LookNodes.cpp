/*
 * Finds a direction from a script variable, the character's facing or the bot's path, and stores
 * it as aim and look points in the shared aiming info. Each node resolves its variables once
 * during initialization and reads their current values on each update. The updates end in LookAt,
 * unless there is no direction to use.
 */
#include "ai/nodes/LookNodes.h"

#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;
using namespace core::BlackboardPropertyExtensions;

void LookNodeData::Describe(engine::TypeBuilder<LookNodeData>& t) {
  t.Field("TurnSpeedMultiplierParam", &LookNodeData::TurnSpeedMultiplierParam);
  t.Field("DoAimingParam", &LookNodeData::DoAimingParam);
  t.Field("DoAimDownSightParam", &LookNodeData::DoAimDownSightParam);
}

void LookAtDirectionNodeData::Describe(engine::TypeBuilder<LookAtDirectionNodeData>& t) {
  t.Base<LookNodeData>();
  t.Field("LookDirectionParam", &LookAtDirectionNodeData::LookDirectionParam);
}

void LookAtPointDirectionNodeData::Describe(engine::TypeBuilder<LookAtPointDirectionNodeData>& t) {
  t.Base<LookNodeData>();
  t.Field("LookPointParam", &LookAtPointDirectionNodeData::LookPointParam);
}

void AbstractLookNode::Describe(engine::TypeBuilder<AbstractLookNode>& t) {
  t.Base<AbstractNodeWithAgent>();
}
void LookAtDirectionNode::Describe(engine::TypeBuilder<LookAtDirectionNode>& t) {
  DescribeNode(t);
}
void LookAtFrontDirectionNode::Describe(engine::TypeBuilder<LookAtFrontDirectionNode>& t) {
  DescribeNode(t);
}
void LookAtMovementDirectionNode::Describe(engine::TypeBuilder<LookAtMovementDirectionNode>& t) {
  DescribeNode(t);
}
void LookAtPointDirectionNode::Describe(engine::TypeBuilder<LookAtPointDirectionNode>& t) {
  DescribeNode(t);
}

// Results of Resolve are ignored because these parameters are optional. Only the base class
// decides whether initialization succeeds.
bool AbstractLookNode::InitializeLook(const LookNodeData& data) {
  Resolve(_turnSpeedMultiplier, data.TurnSpeedMultiplierParam);
  Resolve(_doAiming, data.DoAimingParam);
  Resolve(_doAimDownSight, data.DoAimDownSightParam);
  return AbstractNodeWithAgent::OnInitialize();
}

// Overwrites all the node-supplied aiming values, with defaults where a parameter is missing. When
// several look nodes run in one turn, the last one wins.
NodeState AbstractLookNode::LookAt(engine::Vec3 direction) {
  AIAimingInfo& aiming = Agent().Aiming;
  aiming.TurnSpeedMultiplierFromNode = GetFloatValueOrDefault(_turnSpeedMultiplier, 1);
  aiming.IsActiveFromNode = GetBooleanValueOrDefault(_doAiming, false);
  aiming.IsAimDownSightFromNode = GetBooleanValueOrDefault(_doAimDownSight, false);
  // Both points come from the same direction and eye position, so the bot faces the same way
  // whether or not aiming is active.
  aiming.SetAimPointFromDirectionObsolete(direction, Agent().CharacterInfo.EyePosition);
  aiming.SetLookPointFromDirection(direction, Agent().CharacterInfo.EyePosition);
  return NodeState::Success;
}

bool LookAtDirectionNode::OnInitialize() {
  // A direction that can't be resolved doesn't fail initialization. It shows up as Error in
  // OnUpdate.
  Resolve(_direction, Data().LookDirectionParam);
  return InitializeLook(Data());
}

NodeState LookAtDirectionNode::OnUpdate() {
  return _direction ? LookAt(engine::NormalizeOrZero(core::ToVector3(_direction->Value))) : NodeState::Error;
}

NodeState LookAtMovementDirectionNode::OnUpdate() {
  const AIMovementInfo& movement = Agent().MovementInfo;
  // The index has to be checked before the list is read below. On Failure the aiming info keeps
  // its earlier values.
  if (!movement.IsMoving() || !movement.IsPointIndexInsideBounds()) return NodeState::Failure;
  engine::Vec3 way = movement.PointsList[static_cast<size_t>(movement.NavmeshPointIndex)] - Agent().Controller.Position;
  // Keeps the view level on slopes and stairs: a way of (3, -2, 4) becomes (3, 0, 4), and then
  // (0.6, 0, 0.8).
  way.y = 0;
  return LookAt(engine::NormalizeOrZero(way));
}

bool LookAtPointDirectionNode::OnInitialize() {
  Resolve(_point, Data().LookPointParam);
  return InitializeLook(Data());
}

NodeState LookAtPointDirectionNode::OnUpdate() {
  if (!_point) return NodeState::Error;
  // Measured from the eye, since LookAt starts its points there as well.
  return LookAt(engine::NormalizeOrZero(core::ToVector3(_point->Value) - Agent().CharacterInfo.EyePosition));
}

}  // namespace ai
