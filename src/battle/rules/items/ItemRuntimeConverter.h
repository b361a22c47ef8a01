#pragma once

#include "engine/entity/Entity.h"

namespace engine {
class World;
}
namespace items {
class IItemsManager;
class Item;
}  // namespace items

namespace battle::ItemRuntimeConverter {

// Gives the entity of an item that lies in the world what the item's components ask for: an equipment, a zone, a
// location, the ways to use it, and the items that are shown as parts of it.
void ConvertItemComponents(engine::World& world, engine::Entity entity, const items::Item& item,
                           const items::IItemsManager& itemsManager);
// Only the equipment, which clients learn later than the item: it is what a body wears.
void UpdateEquipmentAccess(engine::World& world, engine::Entity entity, const items::Item& item);

}  // namespace battle::ItemRuntimeConverter
