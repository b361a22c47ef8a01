/*
 * Applies a policy to a list through a callback, stopping at the first member that settles the
 * result. The plain check wraps its answers and uses the detailed one, so both follow the same
 * rules.
 */
#include "items/filters/ItemFilterUtils.h"

#include "engine/base/Error.h"

namespace items::ItemFilterUtils {

FilterResult IsCompatibleDetailed(FilterPolicy filterPolicy, size_t count,
                                  engine::FunctionRef<FilterResult(size_t)> isCompatibleMember) {
  // Runs before the loop, so an unknown policy throws for an empty list too.
  if (filterPolicy < FilterPolicy::WithAll || filterPolicy > FilterPolicy::WithNone)
    throw engine::NotImplemented("There is no such filter policy");
  // One failure settles WithAll; one match settles WithAny and WithNone.
  const bool decisive = filterPolicy != FilterPolicy::WithAll;
  FilterResult result{filterPolicy == FilterPolicy::WithNone, nullptr};
  for (size_t i = 0; i < count; ++i) {
    const FilterResult member = isCompatibleMember(i);
    // Under WithNone, a match gives false and ends the loop, while a mismatch gives true for now.
    result = {Judge(filterPolicy, member.IsCompatible), member.IncompatibleFilter};
    if (member.IsCompatible == decisive) break;
  }
  return result;
}

bool IsCompatible(FilterPolicy filterPolicy, size_t count, engine::FunctionRef<bool(size_t)> isCompatibleMember) {
  return IsCompatibleDetailed(filterPolicy, count,
                              [&](size_t i) {
                                return FilterResult{isCompatibleMember(i), nullptr};
                              })
      .IsCompatible;
}

}  // namespace items::ItemFilterUtils
