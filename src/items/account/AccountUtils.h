#pragma once

#include <cstdint>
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

bool CanDecreaseCurrencies(std::span<Item* const> accountCurrencies, const PriceDto& price);

// Takes the price out of the stacks, one after the other. Nothing when they don't suffice: nothing has changed then.
// Nothing, too, when a stack can't leave its container: then the caller has `revert` take back what was done until
// then. Without `revert` that has happened already.
std::optional<Payment> TryDecreaseCurrencies(std::span<Item* const> accountCurrencies, const PriceDto& price,
                                             core::RevertStack* revert = nullptr);

// Takes so many of a template out of the items, in their order. False when there are fewer: nothing has changed then.
// Appends those that are used up, which the caller removes, and the stack of which something is left.
bool TryRemoveItems(std::span<Item* const> accountItems, const core::UniqueId& itemTemplateId, int32_t quantity,
                    std::vector<Item*>& deletedItems, std::vector<Item*>& changedItems);

}  // namespace AccountUtils
}  // namespace items
