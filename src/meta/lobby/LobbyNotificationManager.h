#pragma once

#include <vector>

#include "core/events/EventManager.h"
#include "engine/base/Time.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "meta/notifications/IClientNotificationManager.h"

namespace meta {

class IMetaServiceSender;

// The player's notifications in the shelter. Requests them from the meta server every minute, and at once after events
// that may have caused one. Keeps back notifications with a later delivery time.
class LobbyNotificationManager final : public IClientNotificationManager,
                                       public engine::ITickable,
                                       public engine::TaskOwner {
 public:
  LobbyNotificationManager(IMetaServiceSender& metaServiceSender, core::EventManager& eventManager);
  ~LobbyNotificationManager() override;

  // Call it with the notifications that were loaded for the shelter. Before that, none are requested.
  void Initialize(const AccountNotifications& notifications);
  void Tick() override;

  AccountNotifications& Notifications() { return _notifications; }  // for the account's context
  const AccountNotifications* GetNotifications() const override { return &_notifications; }
  void MarkNotificationsAsRead(std::span<const core::UniqueId> notificationIds) override;

 private:
  // False while a request is under way, or before Initialize.
  bool RefreshNotifications();
  engine::Task<> RequestNotifications();
  engine::Task<> ReportAsRead(std::vector<core::UniqueId> notificationIds);
  void SetNotifications(const std::vector<Notification>& notifications);
  void UpdateDelayedNotifications();
  // Keeps the notification back until its delivery time; false when that time has come.
  bool Delay(const Notification& notification, engine::UtcTime utcNow);
  void ComputeNextUpdate(engine::UtcTime utcNow);

  IMetaServiceSender& _metaServiceSender;
  core::EventManager& _eventManager;
  AccountNotifications _notifications;              // notifications that can be shown
  std::vector<Notification> _delayedNotifications;  // not in _notifications yet
  std::vector<core::UniqueId> _readNotifications;   // possibly not reported yet
  bool _canRefresh = false;
  bool _isOutdated = false;  // something has happened since the last request
  engine::UtcTime _nextUpdate = engine::UtcTime::Max();
};

}  // namespace meta
