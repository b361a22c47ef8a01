#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/data/PriceDto.h"
#include "items/model/Item.h"

namespace engine {
class Logger;
}
namespace items {
class IAccountStorage;
class ItemsOperationContext;
}  // namespace items

namespace meta {

// The items that were used for a craft.
struct InventoryDelta {
  std::vector<items::ItemPtr> RemovedItems;  // used up completely
  std::vector<items::Item*> ChangedItems;    // stacks that aren't used up
};

// Uses up items for recipes. Only for the side that decides about items.
namespace ResourcesConsumer {

struct Order {
  std::span<const items::ItemAsResource> Inputs;
  std::span<const items::ItemAsResource> Outputs;   // decide whether bought items may be used
  int32_t StackableMultiplier = 1;                  // above 1 only for recipes that need a single unit
  std::span<const core::UniqueId> SelectedItemIds;  // in the order of their use; may be more than needed
};

// The items have to belong to `owner`. On failure, nothing has changed, and `logger` gets the reason.
std::optional<InventoryDelta> TryToConsume(const Order& order, const items::IAccountStorage& owner,
                                           items::ItemsOperationContext& context, const engine::Logger& logger);

// Loaded magazines are never used up: their cartridges would be gone, too.
bool IsLoadedMagazine(const items::Item& item);

}  // namespace ResourcesConsumer
}  // namespace meta
