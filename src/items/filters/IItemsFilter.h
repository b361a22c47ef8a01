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
class IItemsFilter {
 public:
  ENGINE_INTERFACE(IItemsFilter)
  virtual bool IsCompatible(const Item& item) const = 0;
  virtual bool IsCompatible(std::span<Item* const> items, FilterPolicy itemsFilterPolicy) const = 0;
};

using ItemsFilterPtr = std::shared_ptr<const IItemsFilter>;

// Without a filter everything passes.
inline bool IsNullOrCompatible(const IItemsFilter* filter, const Item& item) {
  return !filter || filter->IsCompatible(item);
}
inline bool IsNullOrCompatible(const ItemsFilterPtr& filter, const Item& item) {
  return IsNullOrCompatible(filter.get(), item);
}

}  // namespace items
