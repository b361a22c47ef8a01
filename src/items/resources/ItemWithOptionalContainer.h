#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/model/Item.h"
#include "items/model/ItemStatusId.h"

namespace items {

class IItemsManager;
class TrackingComponent;

// Describes items to be made: three medkits, a backpack with two grenades, a loaded magazine.
struct ItemWithOptionalContainer {
  ENGINE_RECORD(ItemWithOptionalContainer)
  int32_t Count = 0;  // units for stacks, otherwise items
  core::UniqueId ItemTemplateId;
  ItemStatusId Statuses = ItemStatusId::None;
  // Cartridges for a magazine, or items for a container. If set, makes a single item and ignores Count.
  std::optional<std::vector<ItemWithOptionalContainer>> ContainerContent;
};

// Makes items from descriptions, and rewards from items. Errors are logged; items that were made before an error stay.
namespace ItemWithOptionalContainerUtils {

using Items = std::vector<ItemPtr>;

// Makes at least one item; nothing if an item can't be made. Leaves out items without room in their container.
std::optional<Items> CreateItems(const ItemWithOptionalContainer& itemWithOptionalContainer,
                                 IItemsManager& itemsManager, bool withoutRegistration,
                                 const TrackingComponent* trackingSource = nullptr);
// Copies a stored item until there are `dtoCount` units, registered under new ids.
std::optional<Items> CreateItems(const ItemWithContainerDto& dto, int32_t dtoCount, IItemsManager& itemsManager);
// Makes and registers one item with its content; ignores Count and statuses. Without `itemId`, the item gets a new id.
// Appends all new items to `createdItems` (may be null), each item before its content.
ItemPtr CreateItemWithRegistration(IItemsManager& itemsManager,
                                   const ItemWithOptionalContainer& itemWithOptionalContainer,
                                   const core::UniqueId& itemId = core::UniqueId::Empty, Items* createdItems = nullptr);

std::vector<ItemWithContainerDto> CreateRewardsDto(std::span<const ItemWithOptionalContainer> itemsRewards,
                                                   IItemsManager& itemsManager,
                                                   const TrackingComponent* trackingSource = nullptr);
// Adds `itemStatusId` to the statuses of the items and all of their content.
void CreateRewardsFromItems(std::span<const ItemPtr> items, std::vector<ItemWithContainerDto>& rewards,
                            ItemStatusId itemStatusId);

// Copies the tracking (may be null) to an item with a TrackingComponent.
void SetTracking(const TrackingComponent* trackingSource, Item& item);

}  // namespace ItemWithOptionalContainerUtils
}  // namespace items
