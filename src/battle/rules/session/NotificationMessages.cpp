/*
 * Describes the notification operations for the wire: each has a type id and a single list under
 * key 0, and only the one about read notifications is marked as sent by clients.
 */
#include "battle/rules/session/NotificationMessages.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void NewNotificationsMessage::Describe(engine::TypeBuilder<NewNotificationsMessage>& t) {
  t.TypeId("NewNotificationsMessage").Base<core::AbstractOperation>();
  t.Field("Notifications", &NewNotificationsMessage::Notifications).Key(0);
}

void PlayerReadNotificationsMessage::Describe(engine::TypeBuilder<PlayerReadNotificationsMessage>& t) {
  t.TypeId("PlayerReadNotificationsMessage").Base<core::AbstractOperation>().Mark(core::kSentByClients);
  t.Field("NotificationIds", &PlayerReadNotificationsMessage::NotificationIds).Key(0);
}

}  // namespace battle
