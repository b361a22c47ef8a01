#pragma once

#include <vector>

#include "core/wire/AbstractOperation.h"
#include "meta/notifications/AccountNotifications.h"

namespace battle {

// To one player: these are new to him.
class NewNotificationsMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(NewNotificationsMessage)
  std::vector<meta::Notification> Notifications;
};

class PlayerReadNotificationsMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(PlayerReadNotificationsMessage)
  std::vector<core::UniqueId> NotificationIds;
};

}  // namespace battle
