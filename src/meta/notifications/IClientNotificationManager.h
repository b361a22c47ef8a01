#pragma once

#include <span>

#include "meta/notifications/AccountNotifications.h"

namespace meta {

// What a client knows of its player's notifications. The shelter and a raid have one each.
class IClientNotificationManager {
 public:
  virtual ~IClientNotificationManager() = default;

  // Null as long as nobody has said what there is.
  virtual const AccountNotifications* GetNotifications() const = 0;
  // Also tells the side that keeps them.
  virtual void MarkNotificationsAsRead(std::span<const core::UniqueId> notificationIds) = 0;
};

}  // namespace meta
