#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/types/TypeInfo.h"

namespace items {

// The values that an account counts.
enum class CounterType : int32_t {
  SessionNumber = 0,         // raids finished
  SessionSurvivedCount = 1,  // raids survived
  PartialWipesCount = 2,
  FoundersPackLevel = 3,
  InsuranceDailyReturnStreak = 4,
  FreePackRedeems = 5,
  RewardedAdPackRedeems = 6,
  CraftDailyBoostStreak = 7,
  DailyQuestsRefresh = 8,  // a bit for each price that was paid today
  // Sums over all raids:
  KilledEntities = 9,
  DistancePassed = 10,
  LootCollected = 11,
  LootPriceCollected = 12,
  LootWeightCollected = 13
};
void Describe(engine::TypeBuilder<CounterType>& t);

// A set of counters that are reset together.
class IAccountCounters {
 public:
  ENGINE_INTERFACE(IAccountCounters)
  virtual int64_t GetValue(CounterType counterType) const = 0;  // 0 for a counter that was never set
  virtual void SetValue(CounterType counterType, int64_t value) = 0;
  virtual std::unique_ptr<IAccountCounters> Clone() const = 0;
};

// Counters that a partial wipe of the account resets.
class DefaultAccountCounters final : public IAccountCounters {
 public:
  ENGINE_TYPE(DefaultAccountCounters)
  engine::OrderedMap<CounterType, int64_t> All;

  int64_t GetValue(CounterType counterType) const override;
  void SetValue(CounterType counterType, int64_t value) override { All.Set(counterType, value); }
  std::unique_ptr<IAccountCounters> Clone() const override { return std::make_unique<DefaultAccountCounters>(*this); }
};

// Counters that survive a partial wipe of the account.
class PermanentAccountCounters final : public IAccountCounters {
 public:
  ENGINE_TYPE(PermanentAccountCounters)
  engine::OrderedMap<CounterType, int64_t> All;

  int64_t GetValue(CounterType counterType) const override;
  void SetValue(CounterType counterType, int64_t value) override { All.Set(counterType, value); }
  std::unique_ptr<IAccountCounters> Clone() const override { return std::make_unique<PermanentAccountCounters>(*this); }
};

// All counters of an account, in sets that are made when a counter is first set. Copies are independent.
class AccountCounters {
 public:
  ENGINE_RECORD(AccountCounters)
  AccountCounters() = default;
  // Copies only the sets, not the counters of old saves.
  AccountCounters(const AccountCounters& other) { InitializeFrom(other); }
  AccountCounters& operator=(const AccountCounters& other);
  AccountCounters(AccountCounters&&) = default;
  AccountCounters& operator=(AccountCounters&&) = default;

  // The counter's type decides which set has it: wipes and packs are permanent.
  int64_t GetValue(CounterType counterType) const;
  void SetValue(CounterType counterType, int64_t value) { SetFor(counterType).SetValue(counterType, value); }
  void AddToValue(CounterType counterType, int64_t changeValue) { Add(SetFor(counterType), counterType, changeValue); }
  void Reset(CounterType counterType) { SetValue(counterType, 0); }

  // These functions take the set as a template argument.
  template <class T>
  int64_t GetValue(CounterType counterType) const {
    const T* counters = GetCounters<T>();
    return counters ? counters->GetValue(counterType) : 0;
  }
  template <class T>
  void SetValue(CounterType counterType, int64_t value) {
    GetOrCreateCounters<T>().SetValue(counterType, value);
  }
  template <class T>
  void AddToValue(CounterType counterType, int64_t changeValue) {
    Add(GetOrCreateCounters<T>(), counterType, changeValue);
  }
  template <class T>
  void Reset(CounterType counterType) {
    SetValue<T>(counterType, 0);
  }
  // Null when the account has no such set.
  template <class T>
  T* GetCounters() const {
    for (const auto& counters : _counters)
      if (T* found = engine::As<T>(counters.get())) return found;
    return nullptr;
  }
  template <class T>
  T& GetOrCreateCounters() {
    if (T* known = GetCounters<T>()) return *known;
    return static_cast<T&>(*_counters.emplace_back(std::make_unique<T>()));
  }

  void InitializeFrom(const AccountCounters& accountCounters);
  // Copies only that set.
  template <class T>
  void InitializeFrom(const AccountCounters& accountCounters) {
    const T* counters = accountCounters.GetCounters<T>();
    std::unique_ptr<IAccountCounters> copy = counters ? counters->Clone() : nullptr;
    _counters.clear();
    if (copy) _counters.push_back(std::move(copy));
  }
  void Clear() { _counters.clear(); }

  // Old saves have one map for all counters: moves its values into the sets.
  void MigrateData();

 private:
  IAccountCounters& SetFor(CounterType counterType);
  static void Add(IAccountCounters& counters, CounterType counterType, int64_t changeValue);

  std::vector<std::unique_ptr<IAccountCounters>> _counters;
  engine::OrderedMap<CounterType, int64_t> _all;  // counters of old saves
};

}  // namespace items
