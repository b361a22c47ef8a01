/*
 * Holds back notifications until they can be shown, then stores them and publishes them as events.
 * Two things must have happened, in either order: the initial notifications have arrived and the
 * ready-for-battle event has fired. Each arrival calls ShowReceived, which does nothing until both
 * hold and then empties the two buffers. The published event also comes back to this class, which
 * unpacks scripting events from it.
 */
#include "battle/rules/session/ClientSessionNotificationManager.h"

#include <utility>

#include "core/wire/OperationProcessor.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/session/SessionEvents.h"

namespace battle {

using meta::InitialSessionNotificationsEventArgs;
using meta::NewNotificationsEventArgs;

ClientSessionNotificationManager::ClientSessionNotificationManager(core::OperationProcessor& operationProcessor,
                                                                   core::EventManager& eventManager)
    : _operationProcessor(operationProcessor), _eventManager(eventManager) {
  _operationProcessor.RegisterOperationHandler(*this);
  _eventManager.Subscribe<InitialSessionNotificationsEventArgs>(
      [this](const InitialSessionNotificationsEventArgs& eventArgs) {
        // Starts from an empty list, so a repeated initial event discards what was stored before.
        // The unread ones are added later by ShowReceived.
        _notifications.emplace();
        _unread = eventArgs.Notifications.Notifications;
        ShowReceived();
      },
      this);
  _eventManager.Subscribe<meta::ReadyForBattleEventArgs>(
      [this](const auto&) {
        _isReadyForHandleNotifications = true;
        ShowReceived();
      },
      this);
  // Also receives the events that HandleNewNotifications publishes, so scripting events fire only
  // once their notifications are released. Notifications with other data are passed over.
  _eventManager.Subscribe<NewNotificationsEventArgs>(
      [this](const NewNotificationsEventArgs& eventArgs) {
        for (const meta::Notification& notification : eventArgs.Notifications) {
          const auto* carrier = engine::As<core::ScriptingGameEventNotification>(notification.Data.get());
          if (carrier && carrier->ScriptingEvent) _eventManager.Publish(carrier->ScriptingEvent);
        }
      },
      this);
}

// The handlers capture this, so they have to be removed before the object goes away.
ClientSessionNotificationManager::~ClientSessionNotificationManager() {
  _eventManager.UnsubscribeByKey(this);
  _operationProcessor.UnregisterOperationHandler(*this);
}

void ClientSessionNotificationManager::HandleOperation(const NewNotificationsMessage& message,
                                                       const core::ConnectionIdPtr&) {
  _beforeReadyToHandleNotifications.insert(_beforeReadyToHandleNotifications.end(), message.Notifications.begin(),
                                           message.Notifications.end());
  ShowReceived();
}

// Exchanging each buffer for an empty one before handling means that nothing is shown twice, even
// if a subscriber causes another call. The older unread ones go first, with clearMessages set, and
// those received during the session follow without it.
void ClientSessionNotificationManager::ShowReceived() {
  if (!_notifications || !_isReadyForHandleNotifications) return;
  if (auto unread = std::exchange(_unread, {})) HandleNewNotifications(std::move(*unread), true);
  if (!_beforeReadyToHandleNotifications.empty())
    HandleNewNotifications(std::exchange(_beforeReadyToHandleNotifications, {}), false);
}

void ClientSessionNotificationManager::HandleNewNotifications(std::vector<meta::Notification> notifications,
                                                              bool clearMessages) {
  for (const meta::Notification& notification : notifications) {
    _notifications->MarkNotificationsAsRead({&notification.Id, 1});  // a script's new notification replaces the old one
    _notifications->AddNotification(notification);
  }
  // Publishing comes last: subscribers then find the notifications already stored, and the vector
  // is moved from only after the loop.
  _eventManager.Publish(NewNotificationsEventArgs(std::move(notifications), clearMessages));
}

// The message is sent even if there is no local list yet.
void ClientSessionNotificationManager::MarkNotificationsAsRead(std::span<const core::UniqueId> notificationIds) {
  if (_notifications) _notifications->MarkNotificationsAsRead(notificationIds);
  PlayerReadNotificationsMessage message;
  message.NotificationIds.assign(notificationIds.begin(), notificationIds.end());
  _operationProcessor.Send(message, nullptr);
}

}  // namespace battle
