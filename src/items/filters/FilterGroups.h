#pragma once

#include <span>
#include <vector>

#include "items/filters/IItemsFilter.h"

// Filters made of other filters.
namespace items {

// Judges one item by several filters. For a list, too, one and the same item has to satisfy them.
class ItemsFilterGroup final : public IItemsFilter {
 public:
  ENGINE_TYPE(ItemsFilterGroup)
  ItemsFilterGroup() = default;
  ItemsFilterGroup(FilterPolicy filterPolicy, std::vector<ItemsFilterPtr> filters);

  std::span<const ItemsFilterPtr> GetItemsFilters() const { return _filtersList; }

  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;
  FilterResult IsCompatibleDetailed(const Item& item) const;

 private:
  void SetFilters(std::vector<ItemsFilterPtr> filters);

  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::vector<ItemsFilterPtr> _filtersList;
};

// For requirements: each filter may be satisfied by another item of the list, such as the level by the account and the
// key by what is in a pocket.
class ItemListFilterGroup final : public IItemsFilter {
 public:
  ENGINE_TYPE(ItemListFilterGroup)
  ItemListFilterGroup() = default;
  ItemListFilterGroup(FilterPolicy filterPolicy, std::vector<ItemsFilterPtr> filters);

  bool IsCompatible(const Item& item) const override;
  // Judges by its own policy, whatever is asked.
  bool IsCompatible(std::span<Item* const> items, FilterPolicy itemsFilterPolicy) const override;

 private:
  void SetFilters(std::vector<ItemsFilterPtr> filters);

  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::vector<ItemsFilterPtr> _filtersList;
};

// Passes everything, even an empty list.
class TrueFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(TrueFilter)
  bool IsCompatible(const Item& item) const override;
  bool IsCompatible(std::span<Item* const> items, FilterPolicy itemsFilterPolicy) const override;
};

}  // namespace items
