#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "items/model/Cell.h"
#include "items/model/IItemsFilter.h"

// Filters for the place of an item, for its content, and for the point where it was found.
namespace items {

// Whether the item's first cell in its parent is `_position`. Files can't ask for the cell (0, 0): loading ignores
// zeros, and keeps the default, no cell. Items without a parent pass with WithNone.
class ItemPositionFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(ItemPositionFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  Cell _position = Cell::None;
};

// Whether all, any or none of the item's parents pass a filter, up to the outermost, optionally with the item itself.
// Rejects items without a parent, such as equipped ones, under every policy.
class ParentFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(ParentFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  bool _includeItem = false;
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  ItemsFilterPtr _filter;
};

// Whether an item inside the item, at any depth, passes another filter.
class ItemContainsFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(ItemContainsFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  ItemsFilterPtr _itemsFilter;
};

// Whether the item was found at one of these spawn points. Items of unknown origin pass with WithNone.
class ItemFromSpawnPointFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(ItemFromSpawnPointFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::vector<core::UniqueId> _spawnPointIds;
};

}  // namespace items
