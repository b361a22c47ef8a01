#pragma once

#include <cstddef>
#include <optional>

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

// Whether something has all, any or none of `count` listed things. Nothing listed is nothing asked for, but there isn't
// any of it.
inline bool HasListed(FilterPolicy filterPolicy, size_t count, engine::FunctionRef<bool(size_t)> hasListed) {
  return count ? IsCompatible(filterPolicy, count, hasListed) : filterPolicy != FilterPolicy::WithAny;
}

// What a filter with a single outcome makes of it.
inline bool Judge(FilterPolicy filterPolicy, bool isMatch) {
  return isMatch != (filterPolicy == FilterPolicy::WithNone);
}

// Bounds are inclusive, and open when absent.
template <class T, class Bound>
bool IsWithin(const T& value, const std::optional<Bound>& min, const std::optional<Bound>& max) {
  return (!min || value >= *min) && (!max || value <= *max);
}

}  // namespace items::ItemFilterUtils
