#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "items/components/OriginComponents.h"
#include "items/data/PriceDto.h"
#include "items/model/Item.h"

namespace engine {
class Logger;
}
namespace items {
class IItemsContainer;
class IItemsManager;
}  // namespace items

// Makes the results of recipes. Only for the side that decides about items.
namespace meta::CraftResultTaker {

struct Results {
  std::span<const items::ItemAsResource> Items;
  int32_t StackableMultiplier = 1;         // number of times that all items are made
  items::TrackingComponent Tracking = {};  // for a single item: copied from the bought item that was used
  bool LeavesRestLoose = false;            // items that don't fit get no container, instead of refusing all
};

// Makes the items, in as few stacks as possible, each in the first container with room: `inventory` or one inside. If
// not all of them fit, nothing has changed, and `logger` gets the reason.
std::optional<std::vector<items::ItemPtr>> TryTakeAll(const Results& results, items::IItemsContainer& inventory,
                                                      items::IItemsManager& itemsManager, const engine::Logger& logger);
// Removes the items again.
void RevertAll(std::span<const items::ItemPtr> craftedItems, items::IItemsManager& itemsManager);

}  // namespace meta::CraftResultTaker
