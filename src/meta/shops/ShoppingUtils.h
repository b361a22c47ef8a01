#pragma once

#include <optional>
#include <vector>

#include "items/dto/ItemDto.h"
#include "items/model/Item.h"

namespace items {
class IItemsManager;
}

// Rules about buying and selling.
namespace meta::ShoppingUtils {

// A player's money in a raid: a new item of the equipment's id, with the currencies in its container. Null without a
// list, and when something in it can't be made.
items::ItemPtr ConvertCurrencies(items::IItemsManager& itemsManager, const core::UniqueId& equipmentId,
                                 const std::optional<std::vector<items::ItemDto>>& sessionCurrencies);

}  // namespace meta::ShoppingUtils
