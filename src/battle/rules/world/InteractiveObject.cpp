/*
 * Gives an object its colliders for being looked at and for standing in the way, each on a child
 * entity of its own. AddColliders chooses between a shape's own colliders and a box around its
 * bounds, and both ways end in SetCollider, which finds or creates the child and puts the body on
 * it. InteractionColliderLink on the object remembers the children, so a later call reuses them.
 */
#include "battle/rules/world/InteractiveObject.h"

#include "battle/rules/world/HitColliderQuery.h"
#include "battle/rules/world/InteractionColliderLink.h"
#include "battle/rules/world/InteractiveObjectShape.h"
#include "battle/rules/world/PhysicsBodyFactory.h"
#include "engine/entity/World.h"
#include "net/world/TransformUtils.h"

namespace battle::InteractiveObjectCollidersUtils {

using engine::Entity;

// Sets the collider of a child entity, which is created if it doesn't exist.
static void SetCollider(engine::World& world, Entity object, Entity InteractionColliderLink::*which,
                        const engine::Collider& collider) {
  // The link has to be on the object before the member pointer can read or write the chosen slot
  // in it.
  if (!world.Has<InteractionColliderLink>(object)) world.Add(object, InteractionColliderLink());
  Entity child = world.Get<InteractionColliderLink>(object)->*which;
  if (!world.Exists(child)) {
    child = world.Create();
    net::TransformUtils::SetParentForNewEntity(child, object, world);
    world.Add(child, HitColliderOwner{object});
    world.Get<InteractionColliderLink>(object)->*which = child;
  }
  PhysicsBodyFactory::CreateKinematicBody(child, world, collider);
}

void AddInteractiveColliderWithCustomBounds(engine::World& world, Entity object, const engine::Aabb& bounds) {
  SetCollider(world, object, &InteractionColliderLink::Value,
              engine::Collider::Box({.center = bounds.Center(), .size = bounds.Size()}, kInteractionFilter));
}

void AddColliders(engine::World& world, Entity object, const InteractiveObjectShape& shape) {
  if (!shape.InteractionCollider) return AddInteractiveColliderWithCustomBounds(world, object, shape.Bounds);
  SetCollider(world, object, &InteractionColliderLink::Value, shape.InteractionCollider);
  if (!shape.EnvironmentCollider) return;
  SetCollider(world, object, &InteractionColliderLink::Environment, shape.EnvironmentCollider);
  // The material goes on the environment child, which the call above has just made sure exists.
  if (shape.EnvironmentMaterial)
    world.Add(world.Get<InteractionColliderLink>(object)->Environment, SurfaceMaterial(*shape.EnvironmentMaterial));
}

}  // namespace battle::InteractiveObjectCollidersUtils
