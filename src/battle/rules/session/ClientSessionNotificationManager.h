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

// The player's notifications on the client, in a raid and in the shelter's world. They are shown once his character is
// there. Events that scripts of the server have sent are published here.
class ClientSessionNotificationManager final : public meta::IClientNotificationManager,
                                               private core::GenericOperationHandler<NewNotificationsMessage> {
 public:
  // Both have to outlive it.
  ClientSessionNotificationManager(core::OperationProcessor& operationProcessor, core::EventManager& eventManager);
  ~ClientSessionNotificationManager() override;

  const meta::AccountNotifications* GetNotifications() const override {
    return _notifications ? &*_notifications : nullptr;
  }
  void MarkNotificationsAsRead(std::span<const core::UniqueId> notificationIds) override;

 private:
  void HandleOperation(const NewNotificationsMessage& message, const core::ConnectionIdPtr& sender) override;
  void Receive(const std::vector<meta::Notification>& notifications);
  // Shows what has come, as soon as that is possible.
  void HandleNewNotifications(bool clearMessages);

  core::OperationProcessor& _operationProcessor;
  core::EventManager& _eventManager;
  std::vector<meta::Notification> _beforeReadyToHandleNotifications;
  std::optional<meta::AccountNotifications> _notifications;  // absent until the server has sent the first ones
  bool _isReadyForHandleNotifications = false;
};

}  // namespace battle
