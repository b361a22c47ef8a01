#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "items/data/PriceDto.h"
#include "items/model/Item.h"

namespace core {
class RevertStack;
}

namespace items {

class IAccountStorage;

// How accounts pay.
namespace AccountUtils {

// All stacks of money in the inventory, at any depth. What is in the equipment doesn't count.
std::vector<Item*> GetCurrencies(const IAccountStorage& account);

// What has become of the stacks.
struct Payment {
  std::vector<core::UniqueId> DeletedItemIds;  // used up and out of their containers; the manager still knows them
  engine::OrderedMap<core::UniqueId, Item*> ChangedItems;
};

// Takes the price out of the stacks, one after the other. Nothing when they don't suffice: nothing has changed then.
// Nothing, too, when a stack can't leave its container; `revert` (may be null) takes back what was done until then.
std::optional<Payment> TryDecreaseCurrencies(std::span<Item* const> accountCurrencies, const PriceDto& price,
                                             core::RevertStack* revert = nullptr);

}  // namespace AccountUtils
}  // namespace items
