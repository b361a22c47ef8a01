/*
 * Turns amounts of currency into rich text: a sprite tag for the icon, a space, and the number in
 * the player's locale. The public functions all end in Format, and the one for items first adds up
 * the stacks of each currency.
 */
#include "battle/client/localization/CurrencyTexts.h"

#include "core/locale/LocalizationUtils.h"
#include "items/model/ItemUtils.h"

namespace battle::CurrencyTypeUtils {

namespace {

template <class Number>
std::string Format(Number value) {
  return "<sprite=\"TextIcons\" name=\"Vazar_0\" tint=1> " + core::LocalizationUtils::FormatWithLocalization(value);
}

}  // namespace

std::string FormatCurrency(int32_t value) {
  return Format(value);
}

std::string FormatCurrency(uint64_t value) {
  return Format(value);
}

std::string GetAsString(const items::PriceDto& price) {
  std::string text;
  // The space goes only between amounts; a price without items gives an empty text.
  for (const items::ItemAsResource& item : price.Items) text += (text.empty() ? "" : " ") + FormatCurrency(item.Count);
  return text;
}

std::string GetCurrenciesAsString(std::span<items::Item* const> currencies) {
  // Without this line an empty list would give an empty text instead of a zero with its icon.
  if (currencies.empty()) return Format(0);
  engine::OrderedMap<items::CurrencyType, int32_t> sums;
  // Stacks of 30 and 20 of one currency become a single amount of 50.
  for (const items::Item* item : currencies)
    sums[item->GetComponent<items::CurrencyComponent>()->Type()] += items::ItemUtils::GetQuantity(*item);
  return GetCurrenciesAsString(sums);
}

std::string GetCurrenciesAsString(const engine::OrderedMap<items::CurrencyType, int32_t>& currencies) {
  std::string text;
  for (const auto& [type, amount] : currencies) text += FormatCurrency(amount);
  return text;
}

}  // namespace battle::CurrencyTypeUtils
