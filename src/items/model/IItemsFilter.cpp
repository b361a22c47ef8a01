/*
 * Applies a filter to a list of items under a policy, and finds out which filter rejected an item.
 * The policy names are registered here for type descriptions.
 */
#include "items/model/IItemsFilter.h"

#include "engine/types/TypeBuilder.h"
#include "items/filters/FilterGroups.h"
#include "items/filters/ItemFilterUtils.h"

namespace items {

bool IItemsFilter::IsCompatible(std::span<Item* const> items, FilterPolicy itemsFilterPolicy) const {
  return ItemFilterUtils::IsCompatible(itemsFilterPolicy, items.size(),
                                       [&](size_t i) { return IsCompatible(*items[i]); });
}

// A group looks into its own members for the culprit. Other filters have no parts to look into, so
// they report themselves.
FilterResult IsCompatibleDetailed(const IItemsFilter& filter, const Item& item) {
  if (const auto* group = dynamic_cast<const ItemsFilterGroup*>(&filter)) return group->IsCompatibleDetailed(item);
  if (filter.IsCompatible(item)) return {true, nullptr};
  return {false, &filter};
}

void Describe(engine::TypeBuilder<FilterPolicy>& t) {
  t.Value("WithAll", FilterPolicy::WithAll);
  t.Value("WithAny", FilterPolicy::WithAny);
  t.Value("WithNone", FilterPolicy::WithNone);
}

}  // namespace items
