#pragma once

#include <optional>

#include "engine/base/Time.h"
#include "items/account/AccountCounters.h"

namespace items {

// The achievements of an account in the raids of this week, which begins on Monday, 0:00 UTC.
class LeaderboardAccountCounters final : public IAccountCounters {
 public:
  ENGINE_TYPE(LeaderboardAccountCounters)
  engine::OrderedMap<CounterType, int64_t> All;
  std::optional<engine::UtcTime> LastSetAtUtc;

  int64_t GetValue(CounterType counterType) const override;
  void SetValue(CounterType counterType, int64_t value) override;
  std::unique_ptr<IAccountCounters> Clone() const override {
    return std::make_unique<LeaderboardAccountCounters>(*this);
  }
  void AddToValue(CounterType counterType, int64_t changeValue) {
    SetValue(counterType, GetValue(counterType) + changeValue);
  }
};

namespace LeaderboardAccountCountersUtils {

// Resets the counters when a new week has begun.
void ResetCountersIfNeeded(LeaderboardAccountCounters& counters);

}  // namespace LeaderboardAccountCountersUtils
}  // namespace items
