/*
 * Converts scene objects that physics moves: PhysicsBody turns its object's entity into a dynamic
 * body, and PhysicsJoint connects the entities of two bodies. Both work from the world poses of
 * the scene objects.
 */
#include "engine/bridge/SceneBodies.h"

#include "engine/bridge/Conversion.h"
#include "engine/bridge/SceneColliders.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Rotation.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void PhysicsBody::Describe(TypeBuilder<PhysicsBody>& t) {
  // Convert relies on the sibling mark: it uses the PhysicsShape without a null check.
  t.Base<Component>().Mark(Requires::kSiblings, {&PhysicsShape::StaticType()}).Mark(Requires::kOnePerObject);
  t.Field("mass", &PhysicsBody::_mass);
}
void PhysicsBody::Convert(ConvertContext& context) {
  // Makes the collider anew instead of reading it from the entity, so the order of the two
  // components doesn't matter.
  const Collider collider = Find<PhysicsShape>()->MakeCollider();
  if (!collider) return;
  context.Add(Mass::Dynamic(collider.MassProperties(), _mass));
  context.Add<Velocity>();
  const Pose pose = GetTransform().WorldPose();
  // The run stored a pose relative to the parent. Without Parent, position and rotation must be
  // those in the world.
  context.World().Remove<engine::Parent>(context.Target());
  context.Add(Position{pose.position});
  context.Add(Rotation{pose.rotation});
}

// Returns a world pose relative to the body, without regard to scale: for an unrotated body at x =
// 2, a joint at x = 5 lies at 3.
static Pose SeenFrom(const SceneObject& body, const Pose& pose) {
  const Pose own = body.GetTransform().WorldPose();
  return {InverseTransformPoint(own, pose.position), Inverse(own.rotation) * pose.rotation};
}

void PhysicsJoint::Describe(TypeBuilder<PhysicsJoint>& t) {
  t.Base<Component>();
  t.Field("bodyA", &PhysicsJoint::_bodyA);
  t.Field("bodyB", &PhysicsJoint::_bodyB);
  t.Field("settings", &PhysicsJoint::_settings);
}
void PhysicsJoint::Convert(ConvertContext& context) {
  const SceneObject* bodyA = _bodyA.Get();
  const SceneObject* bodyB = _bodyB.Get();
  if (!bodyA || !bodyB) return;
  Joint joint = _settings;
  // Both bodies must belong to this conversion run, or EntityOf gives a null entity.
  joint.bodyA = context.EntityOf(bodyA);
  joint.bodyB = context.EntityOf(bodyB);
  const Pose pose = GetTransform().WorldPose();
  joint.frameA = SeenFrom(*bodyA, pose);
  joint.frameB = SeenFrom(*bodyB, pose);
  context.Add(joint);
  context.Add<InPhysics>();
}

}  // namespace engine
