/*
 * Adds up how many accepted items an item or a list holds and compares the sum to a bound. CountOf
 * does the counting, and Fits turns the comparison into flags and looks for one that the filter
 * accepts.
 */
#include "items/filters/CountFilter.h"

#include <algorithm>
#include <utility>

#include "engine/types/TypeBuilder.h"
#include "items/components/StackableComponent.h"
#include "items/model/IItemsContainer.h"

namespace items {

// Unequal numbers set two flags: 5 against 3 gives NotEqual | Greater, which is 10. GreaterOrEqual
// is 9 and shares the bit 8 with it, so the comparison passes.
FilterComparisonType ComparisonUtils::GetComparisonResult(int64_t value, int64_t count) {
  using enum FilterComparisonType;
  if (value == count) return Equal;
  return NotEqual | (value > count ? Greater : Less);
}

bool ComparisonUtils::IsCountCompatible(int64_t value, int64_t count, FilterComparisonType comparison) {
  return HasAny(comparison, GetComparisonResult(value, count));
}

CountFilter::CountFilter(ItemsFilterPtr filter, FilterComparisonType comparison, int32_t count, bool insideContainers)
    : _filter(std::move(filter)), _comparison(comparison), _count(count), _insideContainers(insideContainers) {}

int64_t CountFilter::CountOf(const Item& item) const {
  const bool isAccepted = IsNullOrCompatible(_filter, item);
  // An accepted stack ends the count here, so nothing inside it is added.
  if (const auto* stack = item.GetComponent<StackableComponent>(); stack && isAccepted) return stack->Quantity;
  int64_t count = isAccepted ? 1 : 0;
  // A rejected container is still searched. An accepted one adds itself too: with two accepted
  // single items inside, it counts as 3.
  if (_insideContainers && item.IsContainer())
    for (const Item& inside : item.Container()->GetItems(false)) count += CountOf(inside);
  return count;
}

bool CountFilter::IsCompatible(const Item& item) const {
  return Fits(CountOf(item));
}

bool CountFilter::IsCompatible(std::span<Item* const> items, FilterPolicy itemsFilterPolicy) const {
  const auto isAnyCompatible = [&] {
    return std::ranges::any_of(items, [&](const Item* item) { return IsCompatible(*item); });
  };
  switch (itemsFilterPolicy) {
    case FilterPolicy::WithAll: {
      // An empty list has the sum 0, which can pass, for example with Less and a count of 1. The
      // sum is 64 bits wide, so large stacks don't overflow it as they could 32 bits.
      int64_t sum = 0;
      for (const Item* item : items) sum += CountOf(*item);
      return Fits(sum);
    }
    case FilterPolicy::WithAny:
      return isAnyCompatible();
    case FilterPolicy::WithNone:
      // For stacks of 2 and 1 and a bound of at least 3, this is true, although WithAll passes as
      // well with the sum of 3.
      return !isAnyCompatible();
  }
  return false;
}

void Describe(engine::TypeBuilder<FilterComparisonType>& t) {
  using enum FilterComparisonType;
  t.Value("Undefined", Undefined).Value("Equal", Equal).Value("NotEqual", NotEqual);
  t.Value("Less", Less).Value("Greater", Greater);
  t.Value("LessOrEqual", LessOrEqual).Value("GreaterOrEqual", GreaterOrEqual);
}

void CountFilter::Describe(engine::TypeBuilder<CountFilter>& t) {
  t.TypeId("CountFilter").Implements<IItemsFilter>();
  t.Field("_filter", &CountFilter::_filter);
  t.Field("_comparison", &CountFilter::_comparison);
  t.Field("_count", &CountFilter::_count);
  t.Field("_insideContainers", &CountFilter::_insideContainers);
}

}  // namespace items
