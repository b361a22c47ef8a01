/*
 * Turns shapes of a map into kinematic bodies and ties them to anchors of animated objects.
 * Conversion can store only the object's id, so the initialization system looks the object up
 * later, puts the body at the anchor's Prev pose and adds PhysicsBodyAnimationSource. That
 * component takes the body out of the search and tells the motion systems which object to read.
 */
#include "battle/rules/world/PhysicsBodyAnimation.h"

#include <algorithm>

#include "battle/rules/world/PhysicsBodyFactory.h"
#include "battle/rules/world/SceneObjectAnimation.h"
#include "engine/bridge/Conversion.h"
#include "engine/bridge/MapFiles.h"
#include "engine/bridge/SceneColliders.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Matrix.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;
using AnchorStates = engine::DynamicList<SceneObjectAnchorState>;

const SceneObjectAnchorState* SceneObjectAnchorState::Find(const AnchorStates& anchors, int32_t anchorId) {
  const auto found = std::ranges::find(anchors, anchorId, &SceneObjectAnchorState::AnchorId);
  return found == anchors.end() ? nullptr : found;
}

void PhysicsBodyAnimationAuthoring::Describe(engine::TypeBuilder<PhysicsBodyAnimationAuthoring>& t) {
  t.Base<engine::Component>().Mark(engine::kConvertsOnLoad);
  t.Field("_animatedSceneObject", &PhysicsBodyAnimationAuthoring::_animatedSceneObject);
  t.Field("_anchorId", &PhysicsBodyAnimationAuthoring::_anchorId);
}

void PhysicsBodyAnimationAuthoring::Convert(engine::ConvertContext& context) {
  const SceneObjectAuthoring* animated = _animatedSceneObject.Get();
  // Added before the collider check, so an object without a shape has this component too, but gets
  // no body. A missing reference leaves a default id.
  context.Add(PhysicsBodyAnimation{animated ? animated->Id() : core::UniqueId(), _anchorId});
  const auto* shape = context.Object().Find<engine::PhysicsShape>();
  const engine::Collider collider = shape ? shape->MakeCollider() : engine::Collider();
  if (!collider) return;
  PhysicsBodyFactory::CreateKinematicBody(context.Target(), context.World(), collider);
  // Physics moves only bodies without a parent.
  const engine::Pose pose = GetTransform().WorldPose();
  // Without a Parent, Position and Rotation count from the world's origin, so they must take the
  // world pose, not the local one.
  context.World().Remove<engine::Parent>(context.Target());
  context.Add(engine::Position{pose.position});
  context.Add(engine::Rotation{pose.rotation});
}

void PhysicsBodyAnimationInitializationSystem::Describe(
    engine::TypeBuilder<PhysicsBodyAnimationInitializationSystem>& t) {
  t.Base<engine::System>();
}
void PhysicsBodyAnimationInitializationSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Client, engine::WorldKind::Server);
}

void PhysicsBodyAnimationInitializationSystem::OnCreate() {
  // A body stays in this query until it is linked, so a failed search is simply repeated at the
  // next update.
  _unlinkedBodies = NewQuery()
                        .All<PhysicsBodyAnimation, engine::Position, engine::Rotation, engine::WorldMatrix>()
                        .None<PhysicsBodyAnimationSource>();
  _animatedObjects = NewQuery().All<SceneObject, AnchorStates>();
}

void PhysicsBodyAnimationInitializationSystem::OnUpdate() {
  if (_unlinkedBodies.IsEmpty()) return;
  engine::World& world = GetWorld();
  const std::vector<Entity> objects = _animatedObjects.ToList();
  Each(_unlinkedBodies, [&](Entity body) {
    const PhysicsBodyAnimation& animation = *world.Get<PhysicsBodyAnimation>(body);
    const auto object = std::ranges::find(objects, animation.AnimatedObjectId,
                                          [&](Entity entity) { return world.Get<SceneObject>(entity)->Id; });
    // Leaves only this body. Its object may get its AnchorStates later, when
    // SceneObjectAnimationInitializationSystem finds the companion.
    if (object == objects.end()) return;
    const auto* anchor = SceneObjectAnchorState::Find(*world.Get<AnchorStates>(*object), animation.AnchorId);
    if (!anchor) return;
    world.Get<engine::Position>(body)->value = anchor->PrevPosition;
    world.Get<engine::Rotation>(body)->value = anchor->PrevRotation;
    // Written along with Position and Rotation so that the three agree at once. The scale is one.
    world.Get<engine::WorldMatrix>(body)->value =
        engine::ToMatrix(anchor->PrevPosition, anchor->PrevRotation, engine::Vec3::One());
    Commands().Add(body, PhysicsBodyAnimationSource{*object});
    // The mark goes on the object; SceneObjectMotionEnableSystem passes it on to the linked
    // bodies.
    Commands().Add(*object, MotionUpdateOnce());  // so that physics sees the body at its new place
  });
}

}  // namespace battle
