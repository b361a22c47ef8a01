/*
 * Checks which component classes an item has, with the classes given as text. The names are
 * resolved to types on first use and kept, so later checks compare types instead of searching by
 * name.
 */
#include "items/filters/ItemComponentFilter.h"

#include <utility>

#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "items/filters/ItemFilterUtils.h"
#include "items/model/Item.h"

namespace items {

ItemComponentFilter::ItemComponentFilter(FilterPolicy filterPolicy, std::vector<std::string> componentTypeNames)
    : _filterPolicy(filterPolicy), _componentTypeNames(std::move(componentTypeNames)) {}

bool ItemComponentFilter::IsCompatible(const Item& item) const {
  // The lengths differ before the first lookup and match once each name has found its type.
  // Without names they match at once, and nothing is looked up.
  if (_componentsTypes.size() != _componentTypeNames.size()) {
    _componentsTypes.clear();
    for (const std::string& name : _componentTypeNames)
      if (const auto* type = engine::TypeRegistry::Shared().FindByNameEnd(AbstractItemComponent::StaticType(), name))
        _componentsTypes.push_back(type);
  }
  // With no types to check, only WithNone passes.
  return ItemFilterUtils::IsCompatible(_filterPolicy, _componentsTypes.size(),
                                       [&](size_t i) { return item.HasComponent(*_componentsTypes[i]); });
}

void ItemComponentFilter::Describe(engine::TypeBuilder<ItemComponentFilter>& t) {
  t.TypeId("ItemComponentFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ItemComponentFilter::_filterPolicy);
  t.Field("_componentTypeNames", &ItemComponentFilter::_componentTypeNames);
}

}  // namespace items
