#pragma once

#include "engine/entity/Entity.h"

namespace engine {
class World;
}

namespace battle {

struct InteractiveObjectShape;

// The physical bodies of dropped items.
namespace DroppedItemBody {

// Gives the item a body that players can look at and reach for. Call it again after changes of the visual. With a
// DroppedItemDynamicBody the item begins to fall, and can't be used until it lies still. Items that stay on a character
// get no body of their own. Without a shape, because there is no visual, the item is a small box.
void UpdateItemPhysics(engine::World& world, engine::Entity entity, const InteractiveObjectShape* shape);
// Ends the fall of the item: it lies still from now on, and can be used.
void Settle(engine::World& world, engine::Entity entity);
// Sets the item at rest (engine::AtRest), with its colliders. UpdateItemPhysics wakes it.
void Rest(engine::World& world, engine::Entity entity);

}  // namespace DroppedItemBody
}  // namespace battle
