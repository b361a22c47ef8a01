/*
 * Judges an item by where it is, what surrounds it, what it contains or where it came from. The
 * filters walk up through the parents or down into the container, and handle a missing parent or
 * component in different ways, so the policy matters for such items.
 */
#include "items/filters/ItemPlaceFilters.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/components/OriginComponents.h"
#include "items/filters/ItemFilterUtils.h"
#include "items/model/IItemsContainer.h"

namespace items {

using ItemFilterUtils::Judge;

bool ItemPositionFilter::IsCompatible(const Item& item) const {
  const Item* parent = item.Parent();
  // Without a parent container there is no match, so the item fails WithAll and WithAny but passes
  // WithNone.
  return Judge(_filterPolicy,
               parent && parent->IsContainer() && parent->Container()->GetItemPosition(item) == _position);
}

bool ParentFilter::IsCompatible(const Item& item) const {
  const Item* first = _includeItem ? &item : item.Parent();
  // With no item to start from, or no inner filter, the answer is false even under WithNone.
  if (!first || !_filter) return false;
  const bool decisive = _filterPolicy != FilterPolicy::WithAll;
  // Climbs until one answer settles the result. If the direct parent fails and the next one
  // matches, WithAll stops at the first with false, WithAny stops at the second with true, and
  // WithNone stops there with false.
  for (const Item* at = first; at; at = at->Parent())
    if (_filter->IsCompatible(*at) == decisive) return _filterPolicy == FilterPolicy::WithAny;
  // No item on the way up was decisive: all matched for WithAll, or none did for the other two.
  return _filterPolicy != FilterPolicy::WithAny;
}

bool ItemContainsFilter::IsCompatible(const Item& item) const {
  if (!_itemsFilter || !item.IsContainer()) return false;
  // One match is enough. An empty container gives false.
  for (const Item& inside : item.Container()->GetItems(true))
    if (_itemsFilter->IsCompatible(inside)) return true;
  return false;
}

bool ItemFromSpawnPointFilter::IsCompatible(const Item& item) const {
  const auto* origin = item.GetComponent<FromSpawnPointComponent>();
  // An item without the component counts as not listed, so WithNone accepts it. The same holds for
  // every item when the list of ids is empty.
  return Judge(_filterPolicy,
               origin && std::ranges::find(_spawnPointIds, origin->SpawnPointId()) != _spawnPointIds.end());
}

void ItemPositionFilter::Describe(engine::TypeBuilder<ItemPositionFilter>& t) {
  t.TypeId("ItemPositionFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ItemPositionFilter::_filterPolicy);
  t.Field("_position", &ItemPositionFilter::_position);
}

void ParentFilter::Describe(engine::TypeBuilder<ParentFilter>& t) {
  t.TypeId("ParentFilter").Implements<IItemsFilter>();
  t.Field("_includeItem", &ParentFilter::_includeItem);
  t.Field("_filterPolicy", &ParentFilter::_filterPolicy);
  t.Field("_filter", &ParentFilter::_filter);
}

void ItemContainsFilter::Describe(engine::TypeBuilder<ItemContainsFilter>& t) {
  t.TypeId("ItemContainsFilter").Implements<IItemsFilter>();
  t.Field("_itemsFilter", &ItemContainsFilter::_itemsFilter);
}

void ItemFromSpawnPointFilter::Describe(engine::TypeBuilder<ItemFromSpawnPointFilter>& t) {
  t.TypeId("ItemFromSpawnPointFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ItemFromSpawnPointFilter::_filterPolicy);
  t.Field("_spawnPointIds", &ItemFromSpawnPointFilter::_spawnPointIds);
}

}  // namespace items
