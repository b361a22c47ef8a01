#pragma once

#include "core/scripting/BlackboardProperty.h"
#include "items/filters/IItemsFilter.h"

namespace items {

// A question about items as a variable of scripts; clones share the filter. It can be neither added nor compared: that
// throws.
class ItemsFilterProperty final : public core::ValueProperty<ItemsFilterProperty, ItemsFilterPtr> {
 public:
  ENGINE_TYPE(ItemsFilterProperty)
  using ValueProperty::ValueProperty;
  void Add(const IBlackboardProperty* value) override;
  core::CompareResult Compare(const IBlackboardProperty* value) const override;
};

}  // namespace items
