#pragma once

#include <vector>

#include "core/events/GameEventArgs.h"
#include "meta/notifications/AccountNotifications.h"

// What a client hears of its player's notifications.
namespace meta {

// These can be shown now.
class NewNotificationsEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(NewNotificationsEventArgs)
  explicit NewNotificationsEventArgs(std::vector<Notification> notifications, bool clearMessages = false)
      : Notifications(std::move(notifications)), ClearMessages(clearMessages) {}

  std::vector<Notification> Notifications;
  bool ClearMessages;  // a raid begins: what was shown before goes
};

// What the player hasn't read yet as he comes into a raid or the shelter.
class InitialSessionNotificationsEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(InitialSessionNotificationsEventArgs)
  explicit InitialSessionNotificationsEventArgs(AccountNotifications notifications)
      : Notifications(std::move(notifications)) {}

  AccountNotifications Notifications;
};

// There are other alerts than before.
class AlertNotificationEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AlertNotificationEventArgs)
};

// The client's content is out of date. Comes from the meta server alone, is never kept, and becomes an event.
class ContentUpdateRequiredNotification final : public core::INotificationData {
 public:
  ENGINE_TYPE(ContentUpdateRequiredNotification)

  class Event final : public core::GameEventArgs {
   public:
    ENGINE_TYPE(Event)
  };

  bool Equals(const core::INotificationData& other) const override;
};

}  // namespace meta
