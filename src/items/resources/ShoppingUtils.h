#pragma once

#include <cstdint>
#include <span>

#include "engine/base/OrderedMap.h"
#include "items/data/PriceDto.h"
#include "items/model/Item.h"

namespace items {

class IItemsManager;

// Arithmetic with prices. The functions don't change their arguments.
namespace ShoppingUtils {

using Amounts = engine::OrderedMap<core::UniqueId, int32_t>;

// The amounts by template. Each template is listed once, in the order of its first entry.
Amounts ToDictionary(const PriceDto& price);
PriceDto GetAsPriceDto(const Amounts& amounts);

// Multiplies the amounts of currencies and rounds them to whole numbers, halves to even, but never below 0. Other items
// keep their amounts.
PriceDto Clone(const PriceDto& price, const IItemsManager& itemsManager, float multiplier);
// The price for `count` units.
PriceDto Multiply(const PriceDto& price, int32_t count);
PriceDto IncreaseCurrencies(const PriceDto& source, const PriceDto& delta);
PriceDto SumPrices(std::span<const PriceDto> prices);

// Whether there is nothing to pay.
bool IsZero(const PriceDto& price);
// All counts together, whatever they are of: to tell the dearer of two prices.
uint64_t GetNormalizedPrice(const PriceDto& price);

// How many times the items can pay the price: 2.5 for 250 against 100. The maximum of float for an empty price.
float ComputeCurrencyMultiplier(std::span<Item* const> currencyItems, const PriceDto& price);

}  // namespace ShoppingUtils
}  // namespace items
