#pragma once

#include <optional>
#include <vector>

#include "core/events/NotificationData.h"
#include "items/account/AccountCounters.h"

namespace meta {

// Resets these counters of an account, on the client and on the meta server.
class AccountCountersResetNotification final : public core::INotificationData {
 public:
  ENGINE_TYPE(AccountCountersResetNotification)
  std::optional<std::vector<items::CounterType>> CountersToReset;

  // Ignores the order of the counters.
  bool Equals(const core::INotificationData& other) const override;
};

}  // namespace meta
