#pragma once

#include <optional>
#include <vector>

#include "battle/rules/session/NotificationMessages.h"
#include "core/events/EventManager.h"
#include "core/wire/IOperationHandler.h"
#include "meta/notifications/IClientNotificationManager.h"

namespace core {
class OperationProcessor;
}

namespace battle {

// The player's notifications on the client, in raids and in the shelter. Shows them once the player's character exists,
// and publishes the events that the server's scripts have sent.
class ClientSessionNotificationManager final : public meta::IClientNotificationManager,
                                               private core::GenericOperationHandler<NewNotificationsMessage> {
 public:
  // Both arguments have to outlive the manager.
  ClientSessionNotificationManager(core::OperationProcessor& operationProcessor, core::EventManager& eventManager);
  ~ClientSessionNotificationManager() override;

  const meta::AccountNotifications* GetNotifications() const override {
    return _notifications ? &*_notifications : nullptr;
  }
  void MarkNotificationsAsRead(std::span<const core::UniqueId> notificationIds) override;

 private:
  void HandleOperation(const NewNotificationsMessage& message, const core::ConnectionIdPtr& sender) override;
  // Shows all that has come as soon as that is possible.
  void ShowReceived();
  void HandleNewNotifications(std::vector<meta::Notification> notifications, bool clearMessages);

  core::OperationProcessor& _operationProcessor;
  core::EventManager& _eventManager;
  std::optional<std::vector<meta::Notification>> _unread;  // from before the raid
  std::vector<meta::Notification> _beforeReadyToHandleNotifications;
  std::optional<meta::AccountNotifications> _notifications;  // absent until the server has sent the first notifications
  bool _isReadyForHandleNotifications = false;
};

}  // namespace battle
