/*
 * Judges an item by a number of the account, by the session's player count, by the clock or by a
 * restriction on entering raids. For account numbers, the base class finds the AccountComponent, a
 * subclass picks the number in NumberOf, and IsNumberCompatible checks it against the bounds.
 * Judge then applies the policy. An item without the needed component is rejected before that
 * step, so WithNone can't turn its absence into a pass.
 */
#include "items/filters/AccountFilters.h"

#include "core/time/DateTimeUtils.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/AccountComponent.h"
#include "items/components/AccessComponents.h"
#include "items/components/SessionInfoComponent.h"
#include "items/filters/ItemFilterUtils.h"

namespace items {

using ItemFilterUtils::IsWithin;
using ItemFilterUtils::Judge;

bool AccountNumberFilter::IsCompatible(const Item& item) const {
  const auto* account = item.GetComponent<AccountComponent>();
  return account && IsNumberCompatible(NumberOf(*account));
}

// An absent bound leaves that side open. With _min 10 and no _max, 10 passes and 9 fails; under
// WithNone, 9 passes and 10 fails. WithAll and WithAny act alike here, since there is just one
// number to judge.
bool AccountNumberFilter::IsNumberCompatible(int64_t number) const {
  return Judge(_filterPolicy, IsWithin(number, _min, _max));
}

int64_t AccountLevelFilter::NumberOf(const AccountComponent& account) const {
  return account.AccountLevel;
}

// Sums over all raids are in the permanent set, where GetValue(CounterType) doesn't look for them.
static int64_t CountOf(const AccountCounters& counters, CounterType counterType) {
  // The two sets add up: 3 in the default set and 40 in the permanent one give 43.
  return counters.GetValue<DefaultAccountCounters>(counterType) +
         counters.GetValue<PermanentAccountCounters>(counterType);
}

// Serves callers that hold counters but no item. It shares CountOf with NumberOf, so both ways
// give the same answer for the same counters.
bool AccountCountersFilter::IsCompatible(const AccountCounters& accountCounters) const {
  return IsNumberCompatible(CountOf(accountCounters, _counterType));
}

int64_t AccountCountersFilter::NumberOf(const AccountComponent& account) const {
  return CountOf(account.Counters, _counterType);
}

int64_t SessionNumberFilter::NumberOf(const AccountComponent& account) const {
  return account.Counters.GetValue(CounterType::SessionNumber);
}

int64_t SessionSurvivedCountFilter::NumberOf(const AccountComponent& account) const {
  return account.Counters.GetValue(CounterType::SessionSurvivedCount);
}

bool PlayersCountFilter::IsCompatible(const Item& item) const {
  const auto* session = item.GetComponent<SessionInfoComponent>();
  // With bounds 2 and 4, a session for 4 passes and one for 5 fails; WithNone swaps the two.
  return session && Judge(_filterPolicy, IsWithin(session->PlayersCount, _minPlayersCount, _maxPlayersCount));
}

bool DateTimeFilter::IsCompatible(const Item&) const {
  // The clock is read on each call, so the answer for the same item can change over time and
  // shouldn't be kept. WithNone passes outside the range.
  return Judge(_filterPolicy, IsWithin(core::DateTimeUtils::UtcNow(), _fromUtc, _toUtc));
}

bool SessionEntranceRestrictionFilter::IsCompatible(const Item& item) const {
  using enum SessionEntranceRestrictionComponent::RestrictionMode;
  const auto* component = item.GetComponent<SessionEntranceRestrictionComponent>();
  if (!component) return false;
  switch (component->RestrictionPolicy()) {
    case Always:
      // This mode holds wherever the item is, so only WithNone rejects it.
      return Judge(_filterPolicy, true);
    case OnlyWhenInOtherContainer:
      // The restriction holds only while the item has a parent. An item without one fails WithAll
      // and WithAny but passes WithNone.
      return Judge(_filterPolicy, item.HasParent());
  }
  // A mode without a case above is rejected under every policy.
  return false;
}

// The bounds live in the base class under shared names, while each subclass registers them under
// names of its own: here _minAccountLevel stands for _min.
void AccountLevelFilter::Describe(engine::TypeBuilder<AccountLevelFilter>& t) {
  t.TypeId("AccountLevelFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &AccountLevelFilter::_filterPolicy);
  t.Field("_minAccountLevel", &AccountLevelFilter::_min);
  t.Field("_maxAccountLevel", &AccountLevelFilter::_max);
}

void AccountCountersFilter::Describe(engine::TypeBuilder<AccountCountersFilter>& t) {
  t.TypeId("AccountCountersFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &AccountCountersFilter::_filterPolicy);
  t.Field("_minValue", &AccountCountersFilter::_min);
  t.Field("_maxValue", &AccountCountersFilter::_max);
  t.Field("_counterType", &AccountCountersFilter::_counterType);
}

void SessionNumberFilter::Describe(engine::TypeBuilder<SessionNumberFilter>& t) {
  t.TypeId("SessionNumberFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &SessionNumberFilter::_filterPolicy);
  t.Field("_minSessionNumber", &SessionNumberFilter::_min);
  t.Field("_maxSessionNumber", &SessionNumberFilter::_max);
}

void SessionSurvivedCountFilter::Describe(engine::TypeBuilder<SessionSurvivedCountFilter>& t) {
  t.TypeId("SessionSurvivedCountFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &SessionSurvivedCountFilter::_filterPolicy);
  t.Field("_minAmount", &SessionSurvivedCountFilter::_min);
  t.Field("_maxAmount", &SessionSurvivedCountFilter::_max);
}

void PlayersCountFilter::Describe(engine::TypeBuilder<PlayersCountFilter>& t) {
  t.TypeId("PlayersCountFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &PlayersCountFilter::_filterPolicy);
  t.Field("_minPlayersCount", &PlayersCountFilter::_minPlayersCount);
  t.Field("_maxPlayersCount", &PlayersCountFilter::_maxPlayersCount);
}

void DateTimeFilter::Describe(engine::TypeBuilder<DateTimeFilter>& t) {
  t.TypeId("DateTimeFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &DateTimeFilter::_filterPolicy);
  t.Field("_fromUtc", &DateTimeFilter::_fromUtc);
  t.Field("_toUtc", &DateTimeFilter::_toUtc);
}

void SessionEntranceRestrictionFilter::Describe(engine::TypeBuilder<SessionEntranceRestrictionFilter>& t) {
  t.TypeId("SessionEntranceRestrictionFilter").Implements<IItemsFilter>();
  t.Field("_filterPolicy", &SessionEntranceRestrictionFilter::_filterPolicy);
}

}  // namespace items
