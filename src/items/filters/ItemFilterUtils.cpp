#include "items/filters/ItemFilterUtils.h"

#include "engine/base/Error.h"

namespace items::ItemFilterUtils {

bool IsCompatible(FilterPolicy filterPolicy, size_t count, engine::FunctionRef<bool(size_t)> isCompatibleMember) {
  auto find = [&](bool answer) {
    size_t i = 0;
    while (i < count && isCompatibleMember(i) != answer) ++i;
    return i < count;
  };
  switch (filterPolicy) {
    case FilterPolicy::WithAll:
      return count > 0 && !find(false);
    case FilterPolicy::WithAny:
      return find(true);
    case FilterPolicy::WithNone:
      return !find(true);
  }
  throw engine::NotImplemented("There is no such filter policy");
}

bool IsCompatibleItemList(std::span<Item* const> items, FilterPolicy itemsFilterPolicy, const IItemsFilter& filter) {
  return IsCompatible(itemsFilterPolicy, items.size(), [&](size_t i) { return filter.IsCompatible(*items[i]); });
}

}  // namespace items::ItemFilterUtils
