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

// Makes what recipes give, on the authority.
namespace meta::CraftResultTaker {

struct Results {
  std::span<const items::ItemAsResource> Items;
  int32_t StackableMultiplier = 1;         // so many times all of them
  items::TrackingComponent Tracking = {};  // for a single item, of what was used up for it
  bool LeavesRestLoose = false;            // what finds no room has no place then, and isn't refused
};

// The new items, in as few stacks as possible, each in the container or the first one inside that has room. When not
// all of them can be taken, nothing has changed, and the caller's log tells why.
std::optional<std::vector<items::ItemPtr>> TryTakeAll(const Results& results, items::IItemsContainer& inventory,
                                                      items::IItemsManager& itemsManager, const engine::Logger& logger);
// Makes them undone.
void RevertAll(std::span<const items::ItemPtr> craftedItems, items::IItemsManager& itemsManager);

}  // namespace meta::CraftResultTaker
