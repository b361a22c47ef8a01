#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "engine/base/OrderedMap.h"
#include "items/components/EconomicComponents.h"
#include "items/data/PriceDto.h"

// Formats prices for screens: the currency's icon, then the amount with separated thousands.
namespace battle::CurrencyTypeUtils {

std::string FormatCurrency(int32_t value);
std::string FormatCurrency(uint64_t value);
// Lists all amounts of the price.
std::string GetAsString(const items::PriceDto& price);
// Formats the sum of each currency; "0" without items. All items have to be stacks of currencies.
std::string GetCurrenciesAsString(std::span<items::Item* const> currencies);
std::string GetCurrenciesAsString(const engine::OrderedMap<items::CurrencyType, int32_t>& currencies);

}  // namespace battle::CurrencyTypeUtils
