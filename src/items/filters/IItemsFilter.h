#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "engine/types/TypeInfo.h"

namespace items {

class Item;

// How a list is judged.
enum class FilterPolicy : int32_t { WithAll = 0, WithAny = 1, WithNone = 2 };
void Describe(engine::TypeBuilder<FilterPolicy>& t);

// A question about items that design data asks: what a slot takes, what a lock opens with, what a quest wants. Never
// changes once it is read, and is shared by all who hold it.
//
// Requirements are such questions, too. They are asked for a list with WithAny: all that the account has, and an item
// that stands for the account itself, with its level and counters.
class IItemsFilter {
 public:
  ENGINE_INTERFACE(IItemsFilter)
  virtual bool IsCompatible(const Item& item) const = 0;
  // Each item is judged alone, unless the filter says otherwise. Of no items, none passes: true for WithNone only.
  virtual bool IsCompatible(std::span<Item* const> items, FilterPolicy itemsFilterPolicy) const;
};

using ItemsFilterPtr = std::shared_ptr<const IItemsFilter>;

// Without a filter everything passes.
inline bool IsNullOrCompatible(const IItemsFilter* filter, const Item& item) {
  return !filter || filter->IsCompatible(item);
}
inline bool IsNullOrCompatible(const ItemsFilterPtr& filter, const Item& item) {
  return IsNullOrCompatible(filter.get(), item);
}

// An answer that also tells what was in the way.
struct FilterResult {
  bool IsCompatible = false;
  const IItemsFilter* IncompatibleFilter = nullptr;  // only means something when it isn't compatible
};
// Names the innermost filter of nested ItemsFilterGroups.
FilterResult IsCompatibleDetailed(const IItemsFilter& filter, const Item& item);

}  // namespace items
