#pragma once

#include "engine/entity/Entity.h"

namespace engine {
class World;
}

// The bodies of dropped items, which have to know their item. Until items have a shape of their own in the world, all
// of them are small boxes, and the dead flat ones.
namespace battle::DroppedItemBody {

// Gives the item what players look at and reach for. With a DroppedItemDynamicBody it begins to fall, and can't be used
// meanwhile.
void UpdateItemPhysics(engine::World& world, engine::Entity entity);
// It lies still from now on, and can be used.
void Settle(engine::World& world, engine::Entity entity);

}  // namespace battle::DroppedItemBody
