#pragma once

#include <cstddef>

#include "engine/base/FunctionRef.h"
#include "items/filters/IItemsFilter.h"

// How filters judge lists.
namespace items::ItemFilterUtils {

// Asks for each of `count` members, up to the one that decides. Of no members, none passes: true for WithNone only.
// Throws for any other policy.
bool IsCompatible(FilterPolicy filterPolicy, size_t count, engine::FunctionRef<bool(size_t)> isCompatibleMember);
// The same with the answer of the member that decided, or of the last one.
FilterResult IsCompatibleDetailed(FilterPolicy filterPolicy, size_t count,
                                  engine::FunctionRef<FilterResult(size_t)> isCompatibleMember);

// What a filter with a single outcome makes of it.
inline bool Judge(FilterPolicy filterPolicy, bool isMatch) {
  return isMatch != (filterPolicy == FilterPolicy::WithNone);
}

}  // namespace items::ItemFilterUtils
