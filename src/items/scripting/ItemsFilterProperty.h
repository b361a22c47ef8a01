#pragma once

#include "core/scripting/BlackboardProperty.h"
#include "items/model/IItemsFilter.h"

namespace items {

// A script variable with a filter for items; clones share the filter. Adding or comparing such variables throws.
class ItemsFilterProperty final : public core::ValueProperty<ItemsFilterProperty, ItemsFilterPtr> {
 public:
  ENGINE_TYPE(ItemsFilterProperty)
  using ValueProperty::ValueProperty;
  void Add(const IBlackboardProperty* value) override;
  core::CompareResult Compare(const IBlackboardProperty* value) const override;
};

}  // namespace items
