#pragma once

#include "engine/entity/Entity.h"

namespace engine {
class World;
}

// The physical bodies of dropped items. Items have no collision shape of their own yet, so all of them are small boxes,
// and dead characters flat ones.
namespace battle::DroppedItemBody {

// Gives the item a body that players can look at and reach for. With a DroppedItemDynamicBody the item begins to fall,
// and can't be used until it lies still.
void UpdateItemPhysics(engine::World& world, engine::Entity entity);
// Ends the fall of the item: it lies still from now on, and can be used.
void Settle(engine::World& world, engine::Entity entity);

}  // namespace battle::DroppedItemBody
