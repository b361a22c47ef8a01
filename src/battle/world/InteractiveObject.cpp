/*
 * Gives an object a child entity with a box that interaction queries can hit. The child is made on
 * the first call and reused later, when just its box, mass, velocity and physics mark are written
 * again.
 */
#include "battle/world/InteractiveObject.h"

#include "battle/world/HitColliderQuery.h"
#include "battle/world/InteractionColliderLink.h"
#include "engine/entity/World.h"
#include "engine/physics/Bodies.h"
#include "net/world/TransformUtils.h"

namespace battle {

void InteractiveObjectCollidersUtils::AddInteractiveColliderWithCustomBounds(engine::World& world,
                                                                             engine::Entity object,
                                                                             const engine::Aabb& bounds) {
  const auto* link = world.Get<InteractionColliderLink>(object);
  engine::Entity collider = link ? link->Value : engine::Entity();
  // A missing link and a link to an entity that is gone both end here: a new child is made, and
  // the object's link then names it.
  if (!world.Exists(collider)) {
    collider = world.Create();
    net::TransformUtils::SetParentForNewEntity(collider, object, world);
    world.Add(object, InteractionColliderLink{collider});
    world.Add(collider, HitColliderOwner{object});
  }
  const engine::CollisionFilter filter{.belongsTo = kInteractionCategory, .collidesWith = 0x180};
  const auto box = engine::Collider::Box({.center = bounds.Center(), .size = bounds.Size()}, filter);
  // The mass below is derived from this same box, so new bounds have to replace both.
  world.Add(collider, box);
  world.Add(collider, engine::Mass::Kinematic(box.MassProperties()));
  world.Add(collider, engine::Velocity());  // it goes with its object
  world.Add(collider, engine::InPhysics());
}

}  // namespace battle
