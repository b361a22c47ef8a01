/*
 * Stores account counters in two sets, one permanent and one default, and picks the set from the
 * counter's type. Reading never makes a set and gives 0 when it is missing, while writing makes it
 * on demand. Values from old saves sit in a separate map until MigrateData puts them into the
 * sets, so it has to run before those values can be read.
 */
#include "items/account/AccountCounters.h"

#include "engine/types/TypeBuilder.h"

namespace items {

// The one place that decides which set a counter belongs to. MigrateData names the same two types
// in its own list, so a change here has to be made there too.
static bool IsPermanent(CounterType counterType) {
  return counterType == CounterType::PartialWipesCount || counterType == CounterType::FoundersPackLevel;
}

static int64_t ValueOf(const engine::OrderedMap<CounterType, int64_t>& all, CounterType counterType) {
  const int64_t* value = all.Find(counterType);
  return value ? *value : 0;
}

int64_t DefaultAccountCounters::GetValue(CounterType counterType) const {
  return ValueOf(All, counterType);
}

int64_t PermanentAccountCounters::GetValue(CounterType counterType) const {
  return ValueOf(All, counterType);
}

AccountCounters& AccountCounters::operator=(const AccountCounters& other) {
  // Copies first and then moves the copy in, which also empties the old map of the target. The
  // check for self-assignment matters because that would otherwise lose this object's old map.
  if (this != &other) *this = AccountCounters(other);
  return *this;
}

int64_t AccountCounters::GetValue(CounterType counterType) const {
  return IsPermanent(counterType) ? GetValue<PermanentAccountCounters>(counterType)
                                  : GetValue<DefaultAccountCounters>(counterType);
}

IAccountCounters& AccountCounters::SetFor(CounterType counterType) {
  if (IsPermanent(counterType)) return GetOrCreateCounters<PermanentAccountCounters>();
  return GetOrCreateCounters<DefaultAccountCounters>();
}

void AccountCounters::Add(IAccountCounters& counters, CounterType counterType, int64_t changeValue) {
  // Adds as unsigned numbers, because overflow of a signed sum is undefined behaviour. A sum past
  // the largest int64_t wraps round to negative values.
  const auto sum = static_cast<uint64_t>(counters.GetValue(counterType)) + static_cast<uint64_t>(changeValue);
  counters.SetValue(counterType, static_cast<int64_t>(sum));
}

void AccountCounters::InitializeFrom(const AccountCounters& accountCounters) {
  // The copies are collected apart from _counters, so passing this same object works too.
  std::vector<std::unique_ptr<IAccountCounters>> copies;
  for (const auto& counters : accountCounters._counters) copies.push_back(counters->Clone());
  _counters = std::move(copies);
}

void AccountCounters::MigrateData() {
  for (const CounterType type : {CounterType::FoundersPackLevel, CounterType::PartialWipesCount})
    if (const int64_t* value = _all.Find(type)) {
      // The pointer leads into _all, so the value has to be read before the entry is erased.
      SetValue<PermanentAccountCounters>(type, *value);
      _all.Erase(type);
    }
  // The other counters stay in the old map as well, which copies of an account leave out.
  for (const auto& [type, value] : _all) SetValue<DefaultAccountCounters>(type, value);
}

void Describe(engine::TypeBuilder<CounterType>& t) {
  using enum CounterType;
  t.Value("SessionNumber", SessionNumber);
  t.Value("SessionSurvivedCount", SessionSurvivedCount);
  t.Value("PartialWipesCount", PartialWipesCount);
  t.Value("FoundersPackLevel", FoundersPackLevel);
  t.Value("InsuranceDailyReturnStreak", InsuranceDailyReturnStreak);
  t.Value("FreePackRedeems", FreePackRedeems);
  t.Value("RewardedAdPackRedeems", RewardedAdPackRedeems);
  t.Value("CraftDailyBoostStreak", CraftDailyBoostStreak);
  t.Value("DailyQuestsRefresh", DailyQuestsRefresh);
  t.Value("KilledEntities", KilledEntities);
  t.Value("DistancePassed", DistancePassed);
  t.Value("LootCollected", LootCollected);
  t.Value("LootPriceCollected", LootPriceCollected);
  t.Value("LootWeightCollected", LootWeightCollected);
}

void DefaultAccountCounters::Describe(engine::TypeBuilder<DefaultAccountCounters>& t) {
  t.TypeId("DefaultAccountCounters").Implements<IAccountCounters>();
  t.Field("All", &DefaultAccountCounters::All).Key(0);
}

void PermanentAccountCounters::Describe(engine::TypeBuilder<PermanentAccountCounters>& t) {
  t.TypeId("PermanentAccountCounters").Implements<IAccountCounters>();
  t.Field("All", &PermanentAccountCounters::All).Key(0);
}

void AccountCounters::Describe(engine::TypeBuilder<AccountCounters>& t) {
  t.Field("Counters", &AccountCounters::_counters);
  t.Field("All", &AccountCounters::_all);
}

}  // namespace items
