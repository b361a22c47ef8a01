#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "engine/types/TypeInfo.h"

namespace items {

class Item;

// How many items of a list have to pass a filter.
enum class FilterPolicy : int32_t { WithAll = 0, WithAny = 1, WithNone = 2 };
void Describe(engine::TypeBuilder<FilterPolicy>& t);

// A condition for items in design data: the items that a slot accepts, that open a lock, or that a quest needs. A
// filter never changes after loading, and is shared by all its users.
//
// Requirements are filters, too. They are checked with WithAny against a list: all items of the account, and an item
// that represents the account itself, with its level and counters.
class IItemsFilter {
 public:
  ENGINE_INTERFACE(IItemsFilter)
  virtual bool IsCompatible(const Item& item) const = 0;
  // Checks each item separately, unless the filter says otherwise. An empty list passes only with WithNone.
  virtual bool IsCompatible(std::span<Item* const> items, FilterPolicy itemsFilterPolicy) const;
};

using ItemsFilterPtr = std::shared_ptr<const IItemsFilter>;

// A null filter accepts everything.
inline bool IsNullOrCompatible(const IItemsFilter* filter, const Item& item) {
  return !filter || filter->IsCompatible(item);
}
inline bool IsNullOrCompatible(const ItemsFilterPtr& filter, const Item& item) {
  return IsNullOrCompatible(filter.get(), item);
}

// The result of a filter, with the filter that rejected the item.
struct FilterResult {
  bool IsCompatible = false;
  const IItemsFilter* IncompatibleFilter = nullptr;  // only valid when IsCompatible is false
};
// For nested ItemsFilterGroups, returns the innermost filter that rejects the item.
FilterResult IsCompatibleDetailed(const IItemsFilter& filter, const Item& item);

}  // namespace items
