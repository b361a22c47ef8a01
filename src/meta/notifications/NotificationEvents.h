#pragma once

#include <vector>

#include "core/events/GameEventArgs.h"
#include "meta/state/AccountNotifications.h"

// Events about the notifications of a client's player.
namespace meta {

// There are new notifications to show.
class NewNotificationsEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(NewNotificationsEventArgs)
  explicit NewNotificationsEventArgs(std::vector<Notification> notifications, bool clearMessages = false)
      : Notifications(std::move(notifications)), ClearMessages(clearMessages) {}

  std::vector<Notification> Notifications;
  bool ClearMessages;  // a raid begins, and these are left over from before it
};

// The unread notifications at the beginning of a raid, or when the player enters the shelter.
class InitialSessionNotificationsEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(InitialSessionNotificationsEventArgs)
  explicit InitialSessionNotificationsEventArgs(AccountNotifications notifications)
      : Notifications(std::move(notifications)) {}

  AccountNotifications Notifications;
};

// The alerts have changed.
class AlertNotificationEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AlertNotificationEventArgs)
};

// The client's content is outdated. Only sent by the meta server, never saved. The client publishes it as an event.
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
