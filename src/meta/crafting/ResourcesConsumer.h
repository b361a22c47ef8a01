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

// What a craft has cost.
struct InventoryDelta {
  std::vector<items::ItemPtr> RemovedItems;  // gone for good
  std::vector<items::Item*> ChangedItems;    // stacks of which something is left
};

// Uses items up for recipes, on the authority.
namespace ResourcesConsumer {

struct Order {
  std::span<const items::ItemAsResource> Inputs;
  std::span<const items::ItemAsResource> Outputs;   // decide whether something bought may be used up
  int32_t StackableMultiplier = 1;                  // more than one only where a single unit is asked for
  std::span<const core::UniqueId> SelectedItemIds;  // used up in this order, as far as they are needed
};

// The items have to be the owner's. When it can't be done, nothing has changed, and the caller's log tells why.
std::optional<InventoryDelta> TryToConsume(const Order& order, const items::IAccountStorage& owner,
                                           items::ItemsOperationContext& context, const engine::Logger& logger);

}  // namespace ResourcesConsumer
}  // namespace meta
