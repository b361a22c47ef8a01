#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/Time.h"
#include "items/account/AccountCounters.h"
#include "items/filters/IItemsFilter.h"

// Requirements on the account, the session and the moment. All bounds are inclusive.
namespace items {

class AccountComponent;

// The base of those for a number of the account. They only look at the item that stands for the account; all others
// fail in every case.
class AccountNumberFilter : public IItemsFilter {
 public:
  AccountNumberFilter() = default;
  AccountNumberFilter(std::optional<int32_t> min, std::optional<int32_t> max, FilterPolicy filterPolicy)
      : _filterPolicy(filterPolicy), _min(min), _max(max) {}

  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const final;

 protected:
  virtual int64_t NumberOf(const AccountComponent& account) const = 0;
  bool IsNumberCompatible(int64_t number) const;

  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::optional<int32_t> _min;
  std::optional<int32_t> _max;
};

class AccountLevelFilter final : public AccountNumberFilter {
 public:
  ENGINE_TYPE(AccountLevelFilter)
  using AccountNumberFilter::AccountNumberFilter;

  std::optional<int32_t> MinLevel() const { return _min; }
  std::optional<int32_t> MaxLevel() const { return _max; }

 private:
  int64_t NumberOf(const AccountComponent& account) const override;
};

class AccountCountersFilter final : public AccountNumberFilter {
 public:
  ENGINE_TYPE(AccountCountersFilter)
  using AccountNumberFilter::IsCompatible;
  bool IsCompatible(const AccountCounters& accountCounters) const;

 private:
  int64_t NumberOf(const AccountComponent& account) const override;

  CounterType _counterType = CounterType::SessionNumber;
};

// Raids that were entered.
class SessionNumberFilter final : public AccountNumberFilter {
 public:
  ENGINE_TYPE(SessionNumberFilter)
 private:
  int64_t NumberOf(const AccountComponent& account) const override;
};

// Raids that were survived.
class SessionSurvivedCountFilter final : public AccountNumberFilter {
 public:
  ENGINE_TYPE(SessionSurvivedCountFilter)
 private:
  int64_t NumberOf(const AccountComponent& account) const override;
};

// How many people a raid was made for. Only looks at the item that stands for the session; all others fail in every
// case.
class PlayersCountFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(PlayersCountFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::optional<int32_t> _minPlayersCount;
  std::optional<int32_t> _maxPlayersCount;
};

// Whether it is time, whatever the item.
class DateTimeFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(DateTimeFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::optional<engine::UtcTime> _fromUtc;
  std::optional<engine::UtcTime> _toUtc;
};

// Finds real items that can't be taken into a raid. What has no restriction fails in every case.
class SessionEntranceRestrictionFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(SessionEntranceRestrictionFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
};

}  // namespace items
