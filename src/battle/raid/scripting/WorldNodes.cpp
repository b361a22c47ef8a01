/*
 * Implements two script nodes that write a point to a blackboard property: the position of an
 * entity, or the ground below another point. OnInitialize resolves the session and the properties
 * named in the node's data, and OnUpdate uses those pointers unchecked, so it relies on a
 * successful initialization. Both nodes finish within one update.
 */
#include "battle/raid/scripting/WorldNodes.h"

#include "battle/raid/scripting/ScriptEntities.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/CollisionCasts.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using core::NodeState;

void GetPointFromEntityNodeData::Describe(engine::TypeBuilder<GetPointFromEntityNodeData>& t) {
  t.Field("PointPropertyId", &GetPointFromEntityNodeData::PointPropertyId);
  t.Field("EntityPropertyId", &GetPointFromEntityNodeData::EntityPropertyId);
}

void GetPointFromEntityNode::Describe(engine::TypeBuilder<GetPointFromEntityNode>& t) {
  DescribeNode(t);
}

bool GetPointFromEntityNode::OnInitialize() {
  return Resolve(_battleSession) && Resolve(_point, Data().PointPropertyId) &&
         Resolve(_entity, Data().EntityPropertyId);
}

NodeState GetPointFromEntityNode::OnUpdate() {
  const engine::World& world = _battleSession->EntityManager();
  const engine::Entity entity = ToEntity(_entity->Value);
  // An entity without either component has no place in the world. Error, unlike Failure, makes the
  // scripting manager report the script as incorrectly finished if it reaches the root.
  if (!world.Has<engine::Position>(entity) && !world.Has<engine::WorldMatrix>(entity)) return NodeState::Error;
  _point->Value = core::ToVector3Data(engine::PoseOf(world, entity).position);
  return NodeState::Success;
}

void GetPointOnGroundNodeData::Describe(engine::TypeBuilder<GetPointOnGroundNodeData>& t) {
  t.Field("TargetPointPropertyId", &GetPointOnGroundNodeData::TargetPointPropertyId);
  t.Field("SourcePointPropertyId", &GetPointOnGroundNodeData::SourcePointPropertyId);
}

void GetPointOnGroundNode::Describe(engine::TypeBuilder<GetPointOnGroundNode>& t) {
  DescribeNode(t);
}

// OnUpdate casts a ray against the world's collisions, so the node refuses a world without the
// system that builds physics.
bool GetPointOnGroundNode::OnInitialize() {
  return Resolve(_battleSession) && Resolve(_target, Data().TargetPointPropertyId) &&
         Resolve(_source, Data().SourcePointPropertyId) &&
         _battleSession->EntityManager().Find<engine::BuildPhysicsSystem>();
}

NodeState GetPointOnGroundNode::OnUpdate() {
  // The ray ends 100 below its source: from a height of 12 it reaches down to -88. On a miss the
  // target keeps its old value.
  constexpr engine::Vec3 kDown{0, -100, 0};
  const engine::Vec3 source = core::ToVector3(_source->Value);
  engine::CollisionHit hit;
  if (!_battleSession->EntityManager().Physics().Collisions().CastRay(source, source + kDown, kMapRay, hit))
    return NodeState::Failure;
  _target->Value = core::ToVector3Data(hit.position);
  return NodeState::Success;
}

}  // namespace battle
