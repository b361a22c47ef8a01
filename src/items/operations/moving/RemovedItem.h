#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "items/containers/IItemsContainer.h"
#include "items/operations/moving/ParentCache.h"

namespace items {

class Equipment;
class ItemsOperationContext;

// Taking items out of their places, and finding new ones.
namespace Utils {

struct ContainerPlace {
  core::UniqueId ContainerId;
  Cell Position;
};
// Into the first container in the slots that takes it; weapons don't count.
std::optional<ContainerPlace> AddItemInFreeContainer(Item& item, Equipment& equipment);

// An item that was taken out of the world, with what it takes to bring it back.
struct RemovedItem {
  ItemPtr Item;
  ParentCache Place;

  // Registers it again and puts it back. Publishes nothing.
  bool Restore(ItemsOperationContext& context) const;
  // The same, and screens see it come back.
  bool RestoreAndPublishEvent(ItemsOperationContext& context) const;
};
// Takes the item out of its place and out of the manager. Nothing, and no change, when it can't leave.
std::optional<RemovedItem> RemoveItemFromStorageAndPublishEvent(Item& item, ItemsOperationContext& context);

// Takes so many off a stack, or the whole item out of its place and out of the manager, so that nobody can put it back:
// don't use it afterwards. Gives how many are gone (see ItemUtils::RemoveItem): 0 for what has no place.
int32_t TakeUnits(Item& item, int32_t count, ItemsOperationContext& context);

}  // namespace Utils
}  // namespace items
