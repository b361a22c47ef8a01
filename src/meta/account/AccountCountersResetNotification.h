#pragma once

#include <optional>
#include <vector>

#include "core/events/NotificationData.h"
#include "items/account/AccountCounters.h"

namespace meta {

// These counters begin anew, on both sides.
class AccountCountersResetNotification final : public core::INotificationData {
 public:
  ENGINE_TYPE(AccountCountersResetNotification)
  std::optional<std::vector<items::CounterType>> CountersToReset;

  // The order doesn't matter.
  bool Equals(const core::INotificationData& other) const override;
};

}  // namespace meta
