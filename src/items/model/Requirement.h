#pragma once

#include "items/model/IItemsFilter.h"

namespace items {

// Whether one of the items fulfils a requirement of design data. A null requirement is always met.
inline bool IsMet(const ItemsFilterPtr& requirement, std::span<Item* const> items) {
  return !requirement || requirement->IsCompatible(items, FilterPolicy::WithAny);
}

}  // namespace items
