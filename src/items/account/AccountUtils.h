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

// Payments with the money and items of an account.
namespace AccountUtils {

// All stacks of money in the inventory, at any depth. Money in the equipment doesn't count.
std::vector<Item*> GetCurrencies(const IAccountStorage& account);

// The stacks of money that a payment has changed.
struct Payment {
  std::vector<core::UniqueId> DeletedItemIds;  // used up and out of their containers; the manager still has them
  engine::OrderedMap<core::UniqueId, Item*> ChangedItems;
};

bool CanDecreaseCurrencies(std::span<Item* const> accountCurrencies, const PriceDto& price);

// Takes the price out of the stacks, one after the other. Returns nothing, and changes nothing, when the money doesn't
// suffice. Also returns nothing when a stack can't leave its container: then the caller has to undo the changes with
// `revert`; without `revert` they are undone already.
std::optional<Payment> TryDecreaseCurrencies(std::span<Item* const> accountCurrencies, const PriceDto& price,
                                             core::RevertStack* revert = nullptr);

// Takes `quantity` items of a template out of the list, in its order. False, without changes, when there are fewer.
// Appends the items that are used up, which the caller has to remove, and the stack that has become smaller.
bool TryRemoveItems(std::span<Item* const> accountItems, const core::UniqueId& itemTemplateId, int32_t quantity,
                    std::vector<Item*>& deletedItems, std::vector<Item*>& changedItems);

}  // namespace AccountUtils
}  // namespace items
