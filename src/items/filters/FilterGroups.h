#pragma once

#include <span>
#include <vector>

#include "items/model/IItemsFilter.h"

// Filters made of other filters.
namespace items {

// Combines several filters for one item. In a list, the same item has to pass them.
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

// Combines filters for requirements: each filter may be passed by another item of the list, such as a level by the item
// for the account, and a key by an item in a pocket.
class ItemListFilterGroup final : public IItemsFilter {
 public:
  ENGINE_TYPE(ItemListFilterGroup)
  ItemListFilterGroup() = default;
  ItemListFilterGroup(FilterPolicy filterPolicy, std::vector<ItemsFilterPtr> filters);

  bool IsCompatible(const Item& item) const override;
  // Uses the group's own policy and ignores `itemsFilterPolicy`.
  bool IsCompatible(std::span<Item* const> items, FilterPolicy itemsFilterPolicy) const override;

 private:
  void SetFilters(std::vector<ItemsFilterPtr> filters);

  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::vector<ItemsFilterPtr> _filtersList;
};

// Accepts everything, even an empty list.
class TrueFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(TrueFilter)
  bool IsCompatible(const Item& item) const override;
  bool IsCompatible(std::span<Item* const> items, FilterPolicy itemsFilterPolicy) const override;
};

}  // namespace items
