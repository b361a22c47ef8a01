#include "battle/rules/world/InteractiveObject.h"

#include "battle/rules/world/HitColliderQuery.h"
#include "battle/rules/world/InteractionColliderLink.h"
#include "battle/rules/world/PhysicsBodyFactory.h"
#include "engine/entity/World.h"
#include "engine/physics/Collider.h"
#include "net/world/TransformUtils.h"

namespace battle {

void InteractiveObjectCollidersUtils::AddInteractiveColliderWithCustomBounds(engine::World& world,
                                                                             engine::Entity object,
                                                                             const engine::Aabb& bounds) {
  const auto* link = world.Get<InteractionColliderLink>(object);
  engine::Entity collider = link ? link->Value : engine::Entity();
  if (!world.Exists(collider)) {
    collider = world.Create();
    net::TransformUtils::SetParentForNewEntity(collider, object, world);
    world.Add(object, InteractionColliderLink{collider});
    world.Add(collider, HitColliderOwner{object});
  }
  const engine::CollisionFilter filter{.belongsTo = kInteractionCategory, .collidesWith = 0x180};
  PhysicsBodyFactory::CreateKinematicBody(
      collider, world, engine::Collider::Box({.center = bounds.Center(), .size = bounds.Size()}, filter));
}

}  // namespace battle
