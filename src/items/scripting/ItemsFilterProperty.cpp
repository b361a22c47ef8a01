/*
 * Describes the filter variable through the inherited DescribeProperty, and answers both adding
 * and comparing with an exception, whatever the argument is, so scripts can only store and pass on
 * a filter.
 */
#include "items/scripting/ItemsFilterProperty.h"

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"

namespace items {

void ItemsFilterProperty::Describe(engine::TypeBuilder<ItemsFilterProperty>& t) {
  DescribeProperty(t);
}

void ItemsFilterProperty::Add(const IBlackboardProperty*) {
  throw engine::NotSupported("Add action is not supported for property of ItemsFilter type");
}

core::CompareResult ItemsFilterProperty::Compare(const IBlackboardProperty*) const {
  throw engine::NotSupported("Compare action is not supported for property of ItemsFilter type");
}

}  // namespace items
