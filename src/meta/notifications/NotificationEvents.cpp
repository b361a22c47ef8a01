/*
 * Describes the events about a player's notifications, and the notification that reports outdated
 * content. The events name just their base class, so what they carry isn't part of their
 * description. The content notification has a type id, as it is notification data, and a nested
 * event for publishing it within the client.
 */
#include "meta/notifications/NotificationEvents.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void NewNotificationsEventArgs::Describe(engine::TypeBuilder<NewNotificationsEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void InitialSessionNotificationsEventArgs::Describe(engine::TypeBuilder<InitialSessionNotificationsEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void AlertNotificationEventArgs::Describe(engine::TypeBuilder<AlertNotificationEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void ContentUpdateRequiredNotification::Describe(engine::TypeBuilder<ContentUpdateRequiredNotification>& t) {
  t.TypeId("ContentUpdateRequiredNotification").Implements<core::INotificationData>();
  t.Layout(0);
}
void ContentUpdateRequiredNotification::Event::Describe(engine::TypeBuilder<Event>& t) {
  t.Base<core::GameEventArgs>();
}

bool ContentUpdateRequiredNotification::Equals(const core::INotificationData& other) const {
  // The class has no data of its own, so the type alone decides and two of these are equal.
  return other.GetType().IsA<ContentUpdateRequiredNotification>();
}

}  // namespace meta
