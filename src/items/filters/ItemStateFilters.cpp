/*
 * Tests an item's status flags, condition, durability or body part state against a filter's
 * settings, and registers those settings with the engine's type system. Each check fetches the
 * component that holds the data and returns false when it is absent, before the policy is looked
 * at, so even WithNone rejects such an item. The two status filters share one check and differ in
 * the flags that StatusesOf hands to it.
 */
#include "items/filters/ItemStateFilters.h"

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/components/ConditionComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/filters/ItemFilterUtils.h"
#include "items/model/Item.h"
#include "items/model/StatusesComponent.h"

namespace items {

using ItemFilterUtils::IsWithin;
using ItemFilterUtils::Judge;

// Keeps the flags that the item and the filter share, then compares them by policy. With item
// flags 011 and a filter for 110, the shared part is 010: WithAny accepts, WithAll and WithNone
// reject. A filter without flags accepts under WithAll and WithNone, and rejects under WithAny.
bool ItemStatusesFilter::IsCompatible(const Item& item) const {
  const auto* component = item.GetComponent<StatusesComponent>();
  if (!component) return false;
  const ItemStatusId common = StatusesOf(*component) & _statuses;
  switch (_filterPolicy) {
    case FilterPolicy::WithAll:
      return common == _statuses;
    case FilterPolicy::WithAny:
      return common != ItemStatusId::None;
    case FilterPolicy::WithNone:
      return common == ItemStatusId::None;
  }
  // Reached only with a policy value outside the three above, since each case returns.
  throw engine::NotImplemented("There is no such filter policy");
}

ItemStatusId ItemSelfStatusesFilter::StatusesOf(const StatusesComponent& component) const {
  return component.SelfStatuses();
}

ItemStatusId ItemCompositeStatusesFilter::StatusesOf(const StatusesComponent& component) const {
  return component.CompositeStatuses();
}

bool ItemMintFilter::IsCompatible(const Item& item) const {
  const auto* component = item.GetComponent<StatusesComponent>();
  return component && Judge(_filterPolicy, HasAny(component->CompositeStatuses(), ItemStatusId::Mint));
}

bool ItemConditionFilter::IsCompatible(const Item& item) const {
  const auto* component = item.GetComponent<ConditionComponent>();
  if (!component) return false;
  // A set _perfectCondition decides alone, and false is a real request: it matches items whose
  // condition is not perfect. The bounds are compared only when it is unset.
  return Judge(_filterPolicy, _perfectCondition ? component->HasPerfectCondition() == *_perfectCondition
                                                : IsWithin(component->Value(), _minCondition, _maxCondition));
}

bool DurabilityFilter::IsCompatible(const Item& item) const {
  const auto* component = item.GetComponent<DurabilityComponent>();
  // The bounds apply to the quotient, not to the durability itself: 45 of 60 gives 0.75, which a
  // range from 0.5 to 0.75 still includes.
  return component && Judge(_filterPolicy, IsWithin(component->Durability() / component->MaxDurability(),
                                                    _minDurabilityPercent, _maxDurabilityPercent));
}

bool BodyPartStatusFilter::IsCompatible(const Item& item) const {
  const auto* component = item.GetComponent<BodyPartComponent>();
  // Statuses are bit flags and Normal is the value without any, so comparing with it tests whether
  // the listed flag is present.
  return component && ItemFilterUtils::HasListed(_filterPolicy, _statuses.size(), [&](size_t i) {
           return (component->BodyPartState().Status & _statuses[i]) != BodyPartStatus::Normal;
         });
}

// The base registers nothing itself, so both derived filters register its fields; a field added to
// the base has to be listed in both.
void ItemSelfStatusesFilter::Describe(engine::TypeBuilder<ItemSelfStatusesFilter>& t) {
  t.TypeId("ItemSelfStatusesFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ItemSelfStatusesFilter::_filterPolicy);
  t.Field("_statuses", &ItemSelfStatusesFilter::_statuses);
}

void ItemCompositeStatusesFilter::Describe(engine::TypeBuilder<ItemCompositeStatusesFilter>& t) {
  t.TypeId("ItemCompositeStatusesFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ItemCompositeStatusesFilter::_filterPolicy);
  t.Field("_statuses", &ItemCompositeStatusesFilter::_statuses);
}

void ItemMintFilter::Describe(engine::TypeBuilder<ItemMintFilter>& t) {
  t.TypeId("ItemMintFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ItemMintFilter::_filterPolicy);
}

void ItemConditionFilter::Describe(engine::TypeBuilder<ItemConditionFilter>& t) {
  t.TypeId("ItemConditionFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &ItemConditionFilter::_filterPolicy);
  t.Field("_perfectCondition", &ItemConditionFilter::_perfectCondition);
  t.Field("_minCondition", &ItemConditionFilter::_minCondition);
  t.Field("_maxCondition", &ItemConditionFilter::_maxCondition);
}

void DurabilityFilter::Describe(engine::TypeBuilder<DurabilityFilter>& t) {
  t.TypeId("DurabilityFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &DurabilityFilter::_filterPolicy);
  t.Field("_minDurabilityPercent", &DurabilityFilter::_minDurabilityPercent);
  t.Field("_maxDurabilityPercent", &DurabilityFilter::_maxDurabilityPercent);
}

void BodyPartStatusFilter::Describe(engine::TypeBuilder<BodyPartStatusFilter>& t) {
  t.TypeId("BodyPartStatusFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &BodyPartStatusFilter::_filterPolicy);
  t.Field("_statuses", &BodyPartStatusFilter::_statuses);
}

}  // namespace items
