#pragma once

#include <string>
#include <vector>

#include "items/model/IItemsFilter.h"

namespace items {

// Whether an item has components of certain classes. Each class is named by the end of its name.
class ItemComponentFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(ItemComponentFilter)
  ItemComponentFilter() = default;
  ItemComponentFilter(FilterPolicy filterPolicy, std::vector<std::string> componentTypeNames);

  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::vector<std::string> _componentTypeNames;
  mutable std::vector<const engine::TypeInfo*> _componentsTypes;  // set at the first use
};

}  // namespace items
