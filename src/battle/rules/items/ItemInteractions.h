#pragma once

#include "engine/entity/Entity.h"

namespace engine {
class World;
}
namespace items {
class Item;
}

namespace battle::ItemInteractions {

// Lets players use and dissect the entity of an item, as the item's components say. Does nothing for an entity without
// InteractiveObject. Call it again on clients when the item has changed.
void Update(engine::World& world, engine::Entity entity, const items::Item& item);

}  // namespace battle::ItemInteractions
