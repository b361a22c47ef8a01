/*
 * Replaces the notification manager in tests: reading gives nullptr, and marking notifications as
 * read does nothing.
 */
#pragma once

#include "meta/notifications/IClientNotificationManager.h"

namespace ui {

// An account without notifications.
struct NoNotifications final : meta::IClientNotificationManager {
  const meta::AccountNotifications* GetNotifications() const override { return nullptr; }
  void MarkNotificationsAsRead(std::span<const core::UniqueId>) override {}
};

}  // namespace ui
