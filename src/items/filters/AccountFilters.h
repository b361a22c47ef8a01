#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/Time.h"
#include "items/account/AccountCounters.h"
#include "items/model/IItemsFilter.h"

// Filters for the account, the session and the time. All bounds are inclusive.
namespace items {

class AccountComponent;

// The base of filters for a number of the account. These filters only check the item that represents the account; they
// reject all other items under every policy.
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

// Checks the number of raids that the account has entered.
class SessionNumberFilter final : public AccountNumberFilter {
 public:
  ENGINE_TYPE(SessionNumberFilter)
 private:
  int64_t NumberOf(const AccountComponent& account) const override;
};

// Checks the number of raids that the account has survived.
class SessionSurvivedCountFilter final : public AccountNumberFilter {
 public:
  ENGINE_TYPE(SessionSurvivedCountFilter)
 private:
  int64_t NumberOf(const AccountComponent& account) const override;
};

// Checks the number of players for which a raid was made. Only accepts the item that represents the session; rejects
// all other items under every policy.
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

// Checks whether the current time is in the range, for any item.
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

// Accepts items that can't be taken into a raid. Rejects items without that restriction under every policy.
class SessionEntranceRestrictionFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(SessionEntranceRestrictionFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
};

}  // namespace items
