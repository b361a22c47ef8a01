#pragma once

#include <cstddef>
#include <optional>

#include "engine/base/FunctionRef.h"
#include "items/model/IItemsFilter.h"

// Helpers for filters that check lists.
namespace items::ItemFilterUtils {

// Calls `isCompatibleMember` for the members of a list until the result is certain. An empty list passes only with
// WithNone. Throws for an unknown policy.
bool IsCompatible(FilterPolicy filterPolicy, size_t count, engine::FunctionRef<bool(size_t)> isCompatibleMember);
// The same, but returns the result of the last checked member.
FilterResult IsCompatibleDetailed(FilterPolicy filterPolicy, size_t count,
                                  engine::FunctionRef<FilterResult(size_t)> isCompatibleMember);

// Whether an object has all, any or none of `count` listed values. An empty list passes with WithAll and WithNone, but
// not with WithAny.
inline bool HasListed(FilterPolicy filterPolicy, size_t count, engine::FunctionRef<bool(size_t)> hasListed) {
  return count ? IsCompatible(filterPolicy, count, hasListed) : filterPolicy != FilterPolicy::WithAny;
}

// Applies the policy to a single result: WithNone inverts it.
inline bool Judge(FilterPolicy filterPolicy, bool isMatch) {
  return isMatch != (filterPolicy == FilterPolicy::WithNone);
}

// Bounds are inclusive. An absent bound doesn't restrict the value.
template <class T, class Bound>
bool IsWithin(const T& value, const std::optional<Bound>& min, const std::optional<Bound>& max) {
  return (!min || value >= *min) && (!max || value <= *max);
}

}  // namespace items::ItemFilterUtils
