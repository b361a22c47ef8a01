#pragma once

#include <memory>
#include <span>
#include <vector>

#include "core/events/NotificationData.h"
#include "core/values/UniqueId.h"

namespace meta {

// A message about an event for a player's account.
struct Notification {
  ENGINE_RECORD(Notification)
  core::UniqueId Id;
  std::shared_ptr<const core::INotificationData> Data;
  bool SendOnly = false;  // sent to the client, but never saved

  static Notification Create(std::shared_ptr<const core::INotificationData> data, bool sendOnly) {
    return {core::UniqueId::New(), std::move(data), sendOnly};
  }
};

// The unread notifications of an account, the oldest first. Reading a notification removes it.
struct AccountNotifications {
  ENGINE_RECORD(AccountNotifications)
  std::vector<Notification> Notifications;

  void AddNotification(const Notification& notification);
  void AddNotifications(std::span<const Notification> notifications);
  void MarkNotificationsAsRead(std::span<const core::UniqueId> notificationIds);
};

}  // namespace meta
