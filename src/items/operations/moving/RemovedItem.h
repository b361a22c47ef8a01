#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/moving/ParentCache.h"

namespace items {

class Equipment;
class ItemsOperationContext;

// Functions that remove items from their places, and find new places.
namespace Utils {

struct ContainerPlace {
  core::UniqueId ContainerId;
  Cell Position;
};
// Puts the item into the first container in a slot that accepts it. Ignores weapons.
std::optional<ContainerPlace> AddItemInFreeContainer(Item& item, Equipment& equipment);

// An item that was removed from its place and its manager, with the data for restoring it.
struct RemovedItem {
  ItemPtr Item;
  ParentCache Place;

  // Registers the item again and puts it back. Publishes no events.
  bool Restore(ItemsOperationContext& context) const;
  // Does the same and publishes the event for screens.
  bool RestoreAndPublishEvent(ItemsOperationContext& context) const;
};
// Removes the item from its place and from the manager. Nothing, without changes, when it can't leave its place.
std::optional<RemovedItem> RemoveItemFromStorageAndPublishEvent(Item& item, ItemsOperationContext& context);

// Takes `count` units off a stack, or removes the whole item from its place and from the manager, for good: don't use
// the item afterwards. Returns the number of removed units (see ItemUtils::RemoveItem): 0 for an item without a place.
int32_t TakeUnits(Item& item, int32_t count, ItemsOperationContext& context);

}  // namespace Utils
}  // namespace items
