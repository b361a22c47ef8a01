#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "engine/base/OrderedMap.h"
#include "items/components/EconomicComponents.h"
#include "items/data/PriceDto.h"

// Money as the screens show it: the currency's picture, then the amount in groups.
namespace battle::CurrencyTypeUtils {

std::string FormatCurrency(int32_t value);
std::string FormatCurrency(uint64_t value);
// Each amount by itself.
std::string GetAsString(const items::PriceDto& price);
// The sum of each currency; 0 without any. All of them are stacks of currencies.
std::string GetCurrenciesAsString(std::span<items::Item* const> currencies);
std::string GetCurrenciesAsString(const engine::OrderedMap<items::CurrencyType, int32_t>& currencies);

}  // namespace battle::CurrencyTypeUtils
