#pragma once

#include <cstdint>

#include "items/filters/IItemsFilter.h"

namespace items {

// Flags: which relations of a value to a bound pass.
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

namespace ComparisonUtils {

// All relations that hold.
FilterComparisonType GetComparisonResult(int64_t value, int64_t count);
// With Less, `value` has to be below `count`.
bool IsCountCompatible(int64_t value, int64_t count, FilterComparisonType comparison);

}  // namespace ComparisonUtils

// Counts what passes another filter, stacks by their quantity.
//
// With WithAll it is the sum over the whole list that has to fit, with WithAny what a single item counts. So "three
// bandages", asked as a requirement, aren't two in one stack and two in another.
class CountFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(CountFilter)
  CountFilter() = default;
  // Without a filter everything counts.
  CountFilter(ItemsFilterPtr filter, FilterComparisonType comparison, int32_t count, bool insideContainers);

  bool IsCompatible(const Item& item) const override;
  bool IsCompatible(std::span<Item* const> items, FilterPolicy itemsFilterPolicy) const override;

 private:
  int64_t CountOf(const Item& item) const;
  bool Fits(int64_t value) const { return ComparisonUtils::IsCountCompatible(value, _count, _comparison); }

  ItemsFilterPtr _filter;
  FilterComparisonType _comparison = FilterComparisonType::Undefined;
  int32_t _count = 0;
  bool _insideContainers = false;  // at any depth
};

}  // namespace items
