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

// Describes items that don't exist yet: three medkits, a backpack with two grenades, a loaded magazine.
struct ItemWithOptionalContainer {
  ENGINE_RECORD(ItemWithOptionalContainer)
  int32_t Count = 0;  // units of stacks or else items
  core::UniqueId ItemTemplateId;
  ItemStatusId Statuses = ItemStatusId::None;
  // With it, one item is made, whatever the count. Cartridges for a magazine, items for a container.
  std::optional<std::vector<ItemWithOptionalContainer>> ContainerContent;
};

// Makes items of descriptions, and rewards of both. What goes wrong is logged, and what was made until then stays.
namespace ItemWithOptionalContainerUtils {

using Items = std::vector<ItemPtr>;

// At least one item, or nothing when one of them can't be made. What has no room in its container is left out.
std::optional<Items> CreateItems(const ItemWithOptionalContainer& itemWithOptionalContainer,
                                 IItemsManager& itemsManager, bool withoutRegistration,
                                 const TrackingComponent* trackingSource = nullptr);
// So many units of a stored item, registered under new ids.
std::optional<Items> CreateItems(const ItemWithContainerDto& dto, int32_t dtoCount, IItemsManager& itemsManager);
// One registered item with its content; count and statuses don't matter. An empty id asks for a new one. All that is
// made is appended to `createdItems`, if there is such a list: each item before what is in it.
ItemPtr CreateItemWithRegistration(IItemsManager& itemsManager,
                                   const ItemWithOptionalContainer& itemWithOptionalContainer,
                                   const core::UniqueId& itemId = core::UniqueId::Empty, Items* createdItems = nullptr);

std::vector<ItemWithContainerDto> CreateRewardsDto(std::span<const ItemWithOptionalContainer> itemsRewards,
                                                   IItemsManager& itemsManager,
                                                   const TrackingComponent* trackingSource = nullptr);
// Gives the items, with all that is inside, these statuses besides their own.
void CreateRewardsFromItems(std::span<const ItemPtr> items, std::vector<ItemWithContainerDto>& rewards,
                            ItemStatusId itemStatusId);

// Passes the tracking on, if there is any and the item keeps one.
void SetTracking(const TrackingComponent* trackingSource, Item& item);

}  // namespace ItemWithOptionalContainerUtils
}  // namespace items
