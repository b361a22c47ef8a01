/*
 * Keeps an account's list of unread notifications. Both ways of adding end in AddNotification,
 * which drops the send-only ones, and new entries go to the end, which keeps the oldest first.
 */
#include "meta/state/AccountNotifications.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace meta {

void Notification::Describe(engine::TypeBuilder<Notification>& t) {
  t.Field("Id", &Notification::Id).Key(0);
  t.Field("Data", &Notification::Data).Key(1);
  t.Field("SendOnly", &Notification::SendOnly);
}

void AccountNotifications::AddNotification(const Notification& notification) {
  if (!notification.SendOnly) Notifications.push_back(notification);
}

void AccountNotifications::AddNotifications(std::span<const Notification> notifications) {
  for (const Notification& notification : notifications) AddNotification(notification);
}

void AccountNotifications::MarkNotificationsAsRead(std::span<const core::UniqueId> notificationIds) {
  // Ids that match no entry are ignored, so marking the same notification twice does no harm. The
  // remaining entries keep their order.
  std::erase_if(Notifications, [&](const Notification& notification) {
    return std::ranges::find(notificationIds, notification.Id) != notificationIds.end();
  });
}

void AccountNotifications::Describe(engine::TypeBuilder<AccountNotifications>& t) {
  t.Field("Notifications", &AccountNotifications::Notifications).Key(0);
}

}  // namespace meta
