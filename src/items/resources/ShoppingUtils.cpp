/*
 * Does arithmetic on prices through a table with one amount per template. Sums go through AddTo,
 * which merges entries of the same template, and GetAsPriceDto turns the table back into a list.
 * Scaling works on a copy of the price instead and keeps duplicate entries apart.
 */
#include "items/resources/ShoppingUtils.h"

#include <algorithm>
#include <limits>

#include "core/values/MathUtils.h"
#include "engine/base/Numeric.h"
#include "items/components/EconomicComponents.h"
#include "items/model/IItemsManager.h"
#include "items/resources/ItemAsResourceUtils.h"

namespace items::ShoppingUtils {

static void AddTo(Amounts& amounts, const PriceDto& price) {
  for (const ItemAsResource& entry : price.Items) {
    int32_t& amount = amounts[entry.ItemTemplateId];
    // Adds in 64 bits and then limits the result: two entries of 2,000,000,000 give 2,147,483,647
    // instead of overflowing.
    amount = core::MathUtils::Saturate<int32_t>(int64_t{amount} + entry.Count);
  }
}

Amounts ToDictionary(const PriceDto& price) {
  Amounts amounts;
  AddTo(amounts, price);
  return amounts;
}

PriceDto GetAsPriceDto(const Amounts& amounts) {
  PriceDto price;
  for (const auto& [templateId, amount] : amounts) price.Items.push_back({templateId, amount});
  return price;
}

PriceDto Clone(const PriceDto& price, const IItemsManager& itemsManager, float multiplier) {
  PriceDto clone = price;
  for (ItemAsResource& entry : clone.Items) {
    const Item* itemTemplate = itemsManager.TryGetTemplate(entry.ItemTemplateId);
    // An unknown template counts as no currency, so its entry keeps its count.
    if (!itemTemplate || !itemTemplate->HasComponent<CurrencyComponent>()) continue;
    // With a multiplier of 0.5, a count of 5 gives 2.5 and becomes 2, while 7 gives 3.5 and
    // becomes 4.
    const double amount = engine::RoundHalfEven(double{static_cast<float>(entry.Count) * multiplier});
    entry.Count = std::max(engine::TruncToInt32(amount), 0);
  }
  return clone;
}

PriceDto Multiply(const PriceDto& price, int32_t count) {
  PriceDto product = price;
  for (ItemAsResource& entry : product.Items)
    entry.Count = core::MathUtils::Saturate<int32_t>(int64_t{entry.Count} * count);
  return product;
}

PriceDto IncreaseCurrencies(const PriceDto& source, const PriceDto& delta) {
  Amounts amounts = ToDictionary(source);
  AddTo(amounts, delta);
  return GetAsPriceDto(amounts);
}

PriceDto SumPrices(std::span<const PriceDto> prices) {
  Amounts amounts;
  for (const PriceDto& price : prices) AddTo(amounts, price);
  return GetAsPriceDto(amounts);
}

bool IsZero(const PriceDto& price) {
  // True for an empty list as well, and a negative count is as good as 0.
  return std::ranges::all_of(price.Items, [](const ItemAsResource& entry) { return entry.Count < 1; });
}

uint64_t GetNormalizedPrice(const PriceDto& price) {
  uint64_t sum = 0;
  // A negative count would turn into a huge unsigned number, so it adds 0.
  for (const ItemAsResource& entry : price.Items) sum += static_cast<uint64_t>(std::max(entry.Count, 0));
  return sum;
}

float ComputeCurrencyMultiplier(std::span<Item* const> currencyItems, const PriceDto& price) {
  float multiplier = std::numeric_limits<float>::max();
  // Merges duplicates first: two entries of 50 need 100 together, so 250 held pay 2.5 times, not
  // 5. The scarcest currency sets the result.
  for (const auto& [templateId, needed] : ToDictionary(price)) {
    // An amount of 0 sets no limit, and dividing by it would give no usable number.
    if (needed == 0) continue;
    const int32_t held = ItemAsResourceUtils::CountTotal(currencyItems, templateId);
    multiplier = engine::MinFirst(multiplier, static_cast<float>(held) / static_cast<float>(needed));
  }
  return multiplier;
}

}  // namespace items::ShoppingUtils
