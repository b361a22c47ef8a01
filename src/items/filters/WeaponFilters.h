#pragma once

#include <cstdint>

#include "items/filters/CountFilter.h"

// Filters for the state of weapons. The filters for their calibers and types are in ItemValueFilters.h.
namespace items {

// Checks the number of cartridges in a magazine, or in that of a firearm. Rejects items without a magazine.
class AmmoInMagazineFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(AmmoInMagazineFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterComparisonType _comparison = FilterComparisonType::Undefined;
  int32_t _count = 0;
};

// Checks whether a weapon has all modules that it requires. Accepts items that are no weapons.
class FirearmRequiredPartsEquippedFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(FirearmRequiredPartsEquippedFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;
};

}  // namespace items
