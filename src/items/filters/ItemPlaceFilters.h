#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "items/filters/IItemsFilter.h"
#include "items/model/Cell.h"

// Filters for what is around an item, and where it was found.
namespace items {

// Whether the item begins in that cell of its parent. Also in files, no cell is the default: one that says (0, 0) says
// nothing. Items without parent pass for WithNone.
class ItemPositionFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(ItemPositionFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  Cell _position = Cell::None;
};

// Asks for all, any or none of the items above, up to the outermost, perhaps with the item itself. Fails in every case
// when there is none to ask for, as for equipped items.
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

// Whether something inside the item, at any depth, passes another filter.
class ItemContainsFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(ItemContainsFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  ItemsFilterPtr _itemsFilter;
};

// Whether the item was found at one of these places. Items of unknown origin pass for WithNone.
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
