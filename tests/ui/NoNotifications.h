#pragma once

#include "meta/notifications/IClientNotificationManager.h"

namespace ui {

// Below the alerts: nothing has ever been read.
struct NoNotifications final : meta::IClientNotificationManager {
  const meta::AccountNotifications* GetNotifications() const override { return nullptr; }
  void MarkNotificationsAsRead(std::span<const core::UniqueId>) override {}
};

}  // namespace ui
