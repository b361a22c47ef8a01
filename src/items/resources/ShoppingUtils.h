#pragma once

#include <cstdint>
#include <span>

#include "engine/base/OrderedMap.h"
#include "items/data/PriceDto.h"
#include "items/model/Item.h"

namespace items {

class IItemsManager;

// Arithmetic with prices. None of the prices given is changed.
namespace ShoppingUtils {

using Amounts = engine::OrderedMap<core::UniqueId, int32_t>;

// By template, each once, in the order in which they first appear.
Amounts ToDictionary(const PriceDto& price);
PriceDto GetAsPriceDto(const Amounts& amounts);

// Currencies times the factor, rounded to whole numbers, halves to even, and never below 0. What isn't a currency stays
// as it is.
PriceDto Clone(const PriceDto& price, const IItemsManager& itemsManager, float multiplier);
// So many at once.
PriceDto Multiply(const PriceDto& price, int32_t count);
PriceDto IncreaseCurrencies(const PriceDto& source, const PriceDto& delta);
PriceDto SumPrices(std::span<const PriceDto> prices);

// Whether there is nothing to pay.
bool IsZero(const PriceDto& price);
// All counts together, whatever they are of: to tell the dearer of two prices.
uint64_t GetNormalizedPrice(const PriceDto& price);

// How many times the items pay the price: 2.5 for 250 against 100. The largest float for a price of nothing.
float ComputeCurrencyMultiplier(std::span<Item* const> currencyItems, const PriceDto& price);

}  // namespace ShoppingUtils
}  // namespace items
