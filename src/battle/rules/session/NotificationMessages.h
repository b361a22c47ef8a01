/*
 * Declares the operations that bring notifications to a player and report back which ones he has
 * read.
 */
#pragma once

#include <vector>

#include "core/wire/AbstractOperation.h"
#include "meta/state/AccountNotifications.h"

namespace battle {

// Sends new notifications to a player.
class NewNotificationsMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(NewNotificationsMessage)
  std::vector<meta::Notification> Notifications;
};

// Names the notifications by id only, without their content.
class PlayerReadNotificationsMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(PlayerReadNotificationsMessage)
  std::vector<core::UniqueId> NotificationIds;
};

}  // namespace battle
