#pragma once

#include "core/events/EventManager.h"
#include "engine/base/OrderedMap.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/state/AccountNotifications.h"

namespace meta {

class IClientNotificationManager;

// The alerts of the shelter or of a raid. New notifications become alerts automatically; scripts can add and end
// alerts, too.
class AlertNotificationManager final : public IAlertNotificationManager {
 public:
  AlertNotificationManager(core::EventManager& eventManager, IClientNotificationManager& clientNotificationManager);
  ~AlertNotificationManager() override;

  void Subscribe(std::function<void()> eventHandler, core::UnsubscribeKey eventHandlerUnsubscribeKey,
                 bool check) override;
  void UnsubscribeByKey(core::UnsubscribeKey unsubscribeKey) override;
  void PublishNotification(DataPtr data) override;
  void ActivateAlert(DataPtr data) override;
  using IAlertNotificationManager::DeactivateAlert;
  bool DeactivateAlert(std::span<const DataPtr> notificationDataList) override;

 protected:
  bool DeactivateAlert(const engine::TypeInfo& dataType,
                       engine::FunctionRef<bool(const core::INotificationData&)> condition) override;
  std::vector<DataPtr> GetAlerts(const engine::TypeInfo& dataType, bool withDerived) const override;

 private:
  void ActivateAlerts(std::span<const Notification> notifications);
  // Removes the matching alerts, and appends their ids to `removedIds`.
  void Remove(const engine::TypeInfo& dataType, engine::FunctionRef<bool(const core::INotificationData&)> condition,
              std::vector<core::UniqueId>& removedIds);
  bool MarkAsRead(const std::vector<core::UniqueId>& removedIds);

  core::EventManager& _eventManager;
  IClientNotificationManager& _clientNotificationManager;
  engine::OrderedMap<const engine::TypeInfo*, std::vector<Notification>> _notifications;  // by the class of their data
};

}  // namespace meta
