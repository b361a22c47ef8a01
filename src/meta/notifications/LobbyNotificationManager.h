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

// The player's notifications while he is in the shelter. Asks the meta side for them every minute, and at once when
// something has happened that may have brought some; holds back those whose time hasn't come.
class LobbyNotificationManager final : public IClientNotificationManager,
                                       public engine::ITickable,
                                       public engine::TaskOwner {
 public:
  LobbyNotificationManager(IMetaServiceSender& metaServiceSender, core::EventManager& eventManager);
  ~LobbyNotificationManager() override;

  // With those that came with the shelter. Until then nothing is asked for.
  void Initialize(const AccountNotifications& notifications);
  void Tick() override;

  AccountNotifications& Notifications() { return _notifications; }  // for the account's context
  const AccountNotifications* GetNotifications() const override { return &_notifications; }
  void MarkNotificationsAsRead(std::span<const core::UniqueId> notificationIds) override;

 private:
  // False when there is a request on its way, or must not be one yet.
  bool RefreshNotifications();
  engine::Task<> RequestNotifications();
  engine::Task<> ReportAsRead(std::vector<core::UniqueId> notificationIds);
  void SetNotifications(const std::vector<Notification>& notifications);
  void UpdateDelayedNotifications();
  // Keeps the notification until its time has come; false when it has.
  bool Delay(const Notification& notification, engine::UtcTime utcNow);
  void ComputeNextUpdate(engine::UtcTime utcNow);

  IMetaServiceSender& _metaServiceSender;
  core::EventManager& _eventManager;
  AccountNotifications _notifications;              // what can be shown
  std::vector<Notification> _delayedNotifications;  // not among those
  std::vector<core::UniqueId> _readNotifications;   // the meta side may not know it yet
  bool _canRefresh = false;
  engine::UtcTime _nextUpdate = engine::UtcTime::Max();
};

}  // namespace meta
