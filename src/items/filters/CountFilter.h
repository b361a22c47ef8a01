#pragma once

#include <cstdint>

#include "engine/base/Flags.h"
#include "items/model/IItemsFilter.h"

namespace items {

// The accepted results of comparing a value to a bound. Flags.
enum class FilterComparisonType : int32_t {
  Undefined = 0,  // never passes
  Equal = 1,
  NotEqual = 2,
  Less = 4,
  Greater = 8,
  LessOrEqual = Less | Equal,
  GreaterOrEqual = Greater | Equal
};
void Describe(engine::TypeBuilder<FilterComparisonType>& t);
ENGINE_FLAGS(FilterComparisonType);

namespace ComparisonUtils {

// All flags that are true for the two numbers.
FilterComparisonType GetComparisonResult(int64_t value, int64_t count);
// Less means that `value` is below `count`.
bool IsCountCompatible(int64_t value, int64_t count, FilterComparisonType comparison);

}  // namespace ComparisonUtils

// Counts the items that pass another filter; stacks count by their quantity.
//
// With WithAll the sum over the whole list has to match the count, with WithAny the quantity of a single item. So a
// requirement of "three bandages" isn't met by two bandages in one stack and one in another.
class CountFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(CountFilter)
  CountFilter() = default;
  // Without a filter, counts all items.
  CountFilter(ItemsFilterPtr filter, FilterComparisonType comparison, int32_t count, bool insideContainers);

  bool IsCompatible(const Item& item) const override;
  bool IsCompatible(std::span<Item* const> items, FilterPolicy itemsFilterPolicy) const override;

 private:
  int64_t CountOf(const Item& item) const;
  bool Fits(int64_t value) const { return ComparisonUtils::IsCountCompatible(value, _count, _comparison); }

  ItemsFilterPtr _filter;
  FilterComparisonType _comparison = FilterComparisonType::Undefined;
  int32_t _count = 0;
  bool _insideContainers = false;  // also counts the content of containers, at any depth
};

}  // namespace items
