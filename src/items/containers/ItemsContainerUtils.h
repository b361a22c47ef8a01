#pragma once

#include <optional>
#include <span>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/containers/IItemsContainer.h"
#include "items/dto/ItemDto.h"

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

// Rules about containers and the containers of the items that lie directly in them; deeper ones are never searched.
namespace ItemsContainerUtils {

// What is directly inside, for whatever goes from one item to the next on client and authority alike: they may have put
// the items in there in another order. The functions below look into the containers inside in this order, too.
std::vector<Item*> GetItemsRowByRow(const IItemsContainer& container);

// Puts the item into the container itself (unless `skipOwner`) or the first inside that takes it: at the position, or
// at the first free place without one. Gives the id of the item whose container took it, nothing when none did.
std::optional<core::UniqueId> AddItemInNestedContainer(IItemsContainer& container, Item& item, bool skipOwner = false,
                                                       std::optional<Cell> position = {});

struct NestedPlacement {
  core::UniqueId ContainerId;
  ItemPlacement Placement;
};
// Where that would put it.
std::optional<NestedPlacement> AddItemCheckInNestedContainer(const IItemsContainer& container, const Item& item,
                                                             bool skipOwner = false);
// Whether it would find a place for each of them, one after the other. This is the question to ask before things come
// to a player's stash. The list becomes the ids of those that would have a place.
bool HasRoomFor(const IItemsContainer& container, std::span<Item* const> items,
                std::vector<core::UniqueId>& fittingItemIds);

// For what is carried: whether the containers inside, without the container itself, have room for all of them. The list
// becomes the ids of those that do find room.
bool CanAddItemsInNestedContainer(const IItemsContainer& container, std::span<Item* const> items,
                                  std::vector<core::UniqueId>& addedItemIds, bool canRotate);

// For shop carts: a grid without room gets more rows.
bool AddItemIntoContainerAndExpandIfNecessary(IItemsContainer& container, Item& item);

// --- Items for quest givers

// At any depth, but never the modules of a weapon or other things in slots.
void GatherItemsRecursivelyExcludeSlotItemsContainerCompatibleWithFilter(const IItemsContainer* itemsContainer,
                                                                         const IItemsFilter* itemsFilter,
                                                                         std::vector<Item*>& resultItems);
// The same, and after it what the equipment has to offer.
void GatherItemsSendToQuestGiverRecursively(const Equipment* equipment, const IItemsContainer* itemsContainer,
                                            const IItemsFilter* itemsFilter, std::vector<Item*>& resultItems);
// Attached modules are no content.
bool IsEmptyContainer(const Item& item);
bool IsItemCompatibleAndContainerEmpty(const IItemsFilter* itemsFilter, const Item& item);

// --- Answers of the meta server

// Takes the removed items out of the account and out of the manager, and applies the changes. Then publishes, if there
// is somewhere to, which containers have changed. Errors go to the caller's log. False when something didn't work: a
// removal that fails ends it at once, without events; nothing is undone.
bool ModifyItemsInStorage(std::span<const core::UniqueId> removedItemIds, std::span<const ItemDto> changedItems,
                          IItemsManager& itemsManager, const IAccountStorage& account,
                          core::IEventPublisher* eventPublisher, const engine::Logger& logger);

}  // namespace ItemsContainerUtils
}  // namespace items
