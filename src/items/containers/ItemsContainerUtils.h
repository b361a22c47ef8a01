#pragma once

#include <optional>
#include <span>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/model/IItemsContainer.h"

namespace core {
class IEventPublisher;
}
namespace engine {
class Logger;
}

namespace items {

class IAccountStorage;
class Equipment;
class IItemsFilter;
class IItemsManager;

// Functions for a container and the containers of the items directly in it; deeper containers are never searched.
namespace ItemsContainerUtils {

// The items directly in the container, sorted by their cells: the same on client and server, even if they have added
// the items in different orders. The functions below search containers in this order, too.
std::vector<Item*> GetItemsRowByRow(const IItemsContainer& container);

// Adds the item to the container itself (unless `skipOwner`) or to the first container inside that accepts it: at the
// position, or without one at the first free place. Returns the id of the item whose container has it now, or nothing.
std::optional<core::UniqueId> AddItemInNestedContainer(IItemsContainer& container, Item& item, bool skipOwner = false,
                                                       std::optional<Cell> position = {});

struct NestedPlacement {
  core::UniqueId ContainerId;
  ItemPlacement Placement;
};
// The place where AddItemInNestedContainer would put the item.
std::optional<NestedPlacement> AddItemCheckInNestedContainer(const IItemsContainer& container, const Item& item,
                                                             bool skipOwner = false);
// Whether it would find a place for each of them, one after the other. This is the question to ask before things come
// to a player's stash. The list becomes the ids of those that would have a place.
bool HasRoomFor(const IItemsContainer& container, std::span<Item* const> items,
                std::vector<core::UniqueId>& fittingItemIds);

// For carried items: whether the containers inside, without the container itself, have room for all items. Sets
// `addedItemIds` to the ids of the items that fit.
bool CanAddItemsInNestedContainer(const IItemsContainer& container, std::span<Item* const> items,
                                  std::vector<core::UniqueId>& addedItemIds, bool canRotate);

// For shop carts: adds rows to a grid that has no room for the item.
bool AddItemIntoContainerAndExpandIfNecessary(IItemsContainer& container, Item& item);

// --- Items for quest givers

// Searches at any depth, but not in slots, such as those for the modules of a weapon.
void GatherItemsRecursivelyExcludeSlotItemsContainerCompatibleWithFilter(const IItemsContainer* itemsContainer,
                                                                         const IItemsFilter* itemsFilter,
                                                                         std::vector<Item*>& resultItems);
// Gathers the same from the container, and then the matching items of the equipment.
void GatherItemsSendToQuestGiverRecursively(const Equipment* equipment, const IItemsContainer* itemsContainer,
                                            const IItemsFilter* itemsFilter, std::vector<Item*>& resultItems);
// Attached modules don't count as content.
bool IsEmptyContainer(const Item& item);
bool IsItemCompatibleAndContainerEmpty(const IItemsFilter* itemsFilter, const Item& item);

// --- Answers of the meta server

// Removes items from the account and the manager, and applies the changes. Then publishes which containers have
// changed, if there is a publisher. Errors go to the caller's log. False on a failure: a removal that fails ends the
// function at once, without events; nothing is undone.
bool ModifyItemsInStorage(std::span<const core::UniqueId> removedItemIds, std::span<const ItemDto> changedItems,
                          IItemsManager& itemsManager, const IAccountStorage& account,
                          core::IEventPublisher* eventPublisher, const engine::Logger& logger);

}  // namespace ItemsContainerUtils
}  // namespace items
