#pragma once

#include <cstdint>

#include "items/filters/CountFilter.h"

// Filters for the state of weapons. Their calibers and types are asked for in ItemValueFilters.h.
namespace items {

// How many cartridges are loaded: in the magazine itself, or in that of a firearm. Fails without a magazine.
class AmmoInMagazineFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(AmmoInMagazineFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterComparisonType _comparison = FilterComparisonType::Undefined;
  int32_t _count = 0;
};

// Whether no part is missing that the weapon needs. Items that are no weapons pass.
class FirearmRequiredPartsEquippedFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(FirearmRequiredPartsEquippedFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;
};

}  // namespace items
