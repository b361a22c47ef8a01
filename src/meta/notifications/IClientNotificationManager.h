#pragma once

#include <span>

#include "meta/state/AccountNotifications.h"

namespace meta {

// The notifications of a client's player. The shelter and raids have different managers.
class IClientNotificationManager {
 public:
  virtual ~IClientNotificationManager() = default;

  // Null until the notifications were received.
  virtual const AccountNotifications* GetNotifications() const = 0;
  // Also reports it to the server.
  virtual void MarkNotificationsAsRead(std::span<const core::UniqueId> notificationIds) = 0;
};

}  // namespace meta
