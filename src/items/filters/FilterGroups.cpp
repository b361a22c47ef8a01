/*
 * Combines filters into one and supplies a filter that accepts everything. ItemsFilterGroup puts
 * all its filters to the same item, while ItemListFilterGroup lets each filter look for its own
 * match in a list. Both leave the policy to ItemFilterUtils, which stops as soon as the result is
 * certain. The constructors and SetFilters remove null filters, so the checks can call each member
 * without testing it.
 */
#include "items/filters/FilterGroups.h"

#include <utility>

#include "engine/types/TypeBuilder.h"
#include "items/filters/ItemFilterUtils.h"

namespace items {

namespace {

// Removes null filters, which design data may contain and which decide nothing.
std::vector<ItemsFilterPtr> WithoutNulls(std::vector<ItemsFilterPtr> filters) {
  // A list of nulls alone becomes empty, and an empty group passes only with WithNone.
  std::erase(filters, nullptr);
  return filters;
}

}  // namespace

ItemsFilterGroup::ItemsFilterGroup(FilterPolicy filterPolicy, std::vector<ItemsFilterPtr> filters)
    : _filterPolicy(filterPolicy), _filtersList(WithoutNulls(std::move(filters))) {}

void ItemsFilterGroup::SetFilters(std::vector<ItemsFilterPtr> filters) {
  _filtersList = WithoutNulls(std::move(filters));
}

bool ItemsFilterGroup::IsCompatible(const Item& item) const {
  return ItemFilterUtils::IsCompatible(_filterPolicy, _filtersList.size(),
                                       [&](size_t i) { return _filtersList[i]->IsCompatible(item); });
}

FilterResult ItemsFilterGroup::IsCompatibleDetailed(const Item& item) const {
  return ItemFilterUtils::IsCompatibleDetailed(_filterPolicy, _filtersList.size(), [&](size_t i) {
    // The namespace is needed because the member of the same name hides the free function. That
    // function looks into nested groups, so the result can name a filter deep inside them.
    return items::IsCompatibleDetailed(*_filtersList[i], item);
  });
}

ItemListFilterGroup::ItemListFilterGroup(FilterPolicy filterPolicy, std::vector<ItemsFilterPtr> filters)
    : _filterPolicy(filterPolicy), _filtersList(WithoutNulls(std::move(filters))) {}

void ItemListFilterGroup::SetFilters(std::vector<ItemsFilterPtr> filters) {
  _filtersList = WithoutNulls(std::move(filters));
}

bool ItemListFilterGroup::IsCompatible(const Item& item) const {
  return ItemFilterUtils::IsCompatible(_filterPolicy, _filtersList.size(),
                                       [&](size_t i) { return _filtersList[i]->IsCompatible(item); });
}

bool ItemListFilterGroup::IsCompatible(std::span<Item* const> items, FilterPolicy) const {
  return ItemFilterUtils::IsCompatible(_filterPolicy, _filtersList.size(), [&](size_t i) {
    // WithAny asks whether some item passes this filter, and the group's policy then combines
    // those answers. With a level filter met by the account's item and a key filter met by
    // another, WithAll passes, though no single item meets both. A CountFilter in the group thus
    // compares the quantity of each item, not the sum.
    return _filtersList[i]->IsCompatible(items, FilterPolicy::WithAny);
  });
}

bool TrueFilter::IsCompatible(const Item&) const {
  return true;
}

bool TrueFilter::IsCompatible(std::span<Item* const>, FilterPolicy itemsFilterPolicy) const {
  // The list isn't looked at, so WithNone fails even when it is empty, unlike the usual rule for
  // empty lists.
  return itemsFilterPolicy != FilterPolicy::WithNone;
}

void ItemsFilterGroup::Describe(engine::TypeBuilder<ItemsFilterGroup>& t) {
  t.TypeId("ItemsFilterGroup").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ItemsFilterGroup::_filterPolicy);
  // SetFilters is given along with the field so that a list set through it loses its nulls too.
  t.Field("_filtersList", &ItemsFilterGroup::_filtersList, &ItemsFilterGroup::SetFilters);
}

void ItemListFilterGroup::Describe(engine::TypeBuilder<ItemListFilterGroup>& t) {
  t.TypeId("ItemListFilterGroup").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ItemListFilterGroup::_filterPolicy);
  t.Field("_filtersList", &ItemListFilterGroup::_filtersList, &ItemListFilterGroup::SetFilters);
}

void TrueFilter::Describe(engine::TypeBuilder<TrueFilter>& t) {
  t.TypeId("TrueFilter").Implements<IItemsFilter>();
}

}  // namespace items
