/*
 * Checks attribute values, or the modifications behind them, on the host that an item's
 * AttributeHostComponent provides. Both filters get the host through FindHost and return false
 * without one, before the policy is applied, so WithNone doesn't accept such an item.
 */
#include "items/filters/AttributeFilters.h"

#include <algorithm>

#include "core/utils/ObjectPool.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/AttributeComponents.h"
#include "items/filters/ItemFilterUtils.h"
#include "items/model/Item.h"

namespace items {

// Null covers both a missing component and a component without a host, so callers need one check.
static const IReadOnlyAttributeHost* FindHost(const Item& item) {
  const auto* component = item.GetComponent<AttributeHostComponent>();
  return component ? component->AttributeHost() : nullptr;
}

bool AttributeFilter::IsCompatible(const Item& item) const {
  const IReadOnlyAttributeHost* host = FindHost(item);
  if (!host) return false;
  // The default for a missing attribute goes through the policy like a real value. With only a
  // maximum of 5, a missing number counts as 0 and passes; with a minimum of 1 it fails, and
  // WithNone then accepts it.
  return ItemFilterUtils::Judge(
      _filterPolicy, _isBooleanValue ? host->TryGetBooleanValue(_attributeId).value_or(false)
                                     : ItemFilterUtils::IsWithin(host->TryGetFloatValue(_attributeId).value_or(0),
                                                                 _minAttributeValue, _maxAttributeValue));
}

bool AttributeModifierFilter::IsCompatible(const Item& item) const {
  const IReadOnlyAttributeHost* host = FindHost(item);
  if (!host) return false;
  const auto sources = core::ObjectPool<AttributeModificationsSourceGroup>::Get();
  // Gathers the sources once, before the loop over the listed ids, which scans the same group for
  // each id.
  host->GatherAllAttributeModificationSources(*sources);
  // HasListed, unlike IsCompatible, lets an empty list pass with WithAll.
  return ItemFilterUtils::HasListed(_filterPolicy, _attributeModificationIds.size(), [&](size_t i) {
    return std::ranges::any_of(*sources,
                               [id = _attributeModificationIds[i]](const AttributeModificationSourcePtr& source) {
                                 return source->Id() == id;
                               });
  });
}

void AttributeFilter::Describe(engine::TypeBuilder<AttributeFilter>& t) {
  t.TypeId("AttributeFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &AttributeFilter::_filterPolicy);
  t.Field("_minAttributeValue", &AttributeFilter::_minAttributeValue);
  t.Field("_maxAttributeValue", &AttributeFilter::_maxAttributeValue);
  t.Field("_attributeId", &AttributeFilter::_attributeId);
  t.Field("_isBooleanValue", &AttributeFilter::_isBooleanValue);
}

void AttributeModifierFilter::Describe(engine::TypeBuilder<AttributeModifierFilter>& t) {
  t.TypeId("AttributeModifierFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &AttributeModifierFilter::_filterPolicy);
  t.Field("_attributeModificationIds", &AttributeModifierFilter::_attributeModificationIds);
}

}  // namespace items
