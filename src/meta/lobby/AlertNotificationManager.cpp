/*
 * Keeps the active alerts, grouped by the class of their data, and tells listeners when they
 * change. A request to send a notification is published again as a new notification, which this
 * class receives itself and stores as an alert. Ending an alert removes it here, marks it as read
 * through the client notification manager and then signals the change. Listeners' handlers get no
 * arguments from that signal, so they have to query the alerts again.
 */
#include "meta/lobby/AlertNotificationManager.h"

#include "meta/guidance/GuidanceEvents.h"
#include "meta/notifications/IClientNotificationManager.h"
#include "meta/notifications/NotificationEvents.h"

namespace meta {

AlertNotificationManager::AlertNotificationManager(core::EventManager& eventManager,
                                                   IClientNotificationManager& clientNotificationManager)
    : _eventManager(eventManager), _clientNotificationManager(clientNotificationManager) {
  _eventManager.Subscribe<NewNotificationsEventArgs>(
      [this](const NewNotificationsEventArgs& eventArgs) { ActivateAlerts(eventArgs.Notifications); }, this);
  _eventManager.Subscribe<SendNotificationEventArgs>(
      [this](const SendNotificationEventArgs& eventArgs) {
        if (eventArgs.NotificationData) PublishNotification(eventArgs.NotificationData);
      },
      this);
  _eventManager.Subscribe<ClearNotificationEventArgs>(
      [this](const ClearNotificationEventArgs& eventArgs) { DeactivateAlert(eventArgs.NotificationData); }, this);
}

AlertNotificationManager::~AlertNotificationManager() {
  // The handlers hold `this`, so they have to be gone before the object is. Listeners added
  // through Subscribe have their own keys and must unsubscribe themselves.
  _eventManager.UnsubscribeByKey(this);
}

void AlertNotificationManager::Subscribe(std::function<void()> eventHandler,
                                         core::UnsubscribeKey eventHandlerUnsubscribeKey, bool check) {
  // Lets a listener notice alerts that exist already. It has to run before the subscription, which
  // moves the function away.
  if (check) eventHandler();
  _eventManager.Subscribe<AlertNotificationEventArgs>(
      [eventHandler = std::move(eventHandler)](const auto&) { eventHandler(); }, eventHandlerUnsubscribeKey);
}

void AlertNotificationManager::UnsubscribeByKey(core::UnsubscribeKey unsubscribeKey) {
  _eventManager.UnsubscribeByKey(unsubscribeKey);
}

void AlertNotificationManager::PublishNotification(DataPtr data) {
  // Doesn't store the alert itself: the constructor's subscription receives this event and calls
  // ActivateAlerts. ActivateAlert stores it directly, without this event.
  _eventManager.Publish(NewNotificationsEventArgs({Notification::Create(std::move(data), false)}));
}

void AlertNotificationManager::ActivateAlert(DataPtr data) {
  const Notification notification = Notification::Create(std::move(data), false);
  ActivateAlerts({&notification, 1});
}

void AlertNotificationManager::ActivateAlerts(std::span<const Notification> notifications) {
  if (notifications.empty()) return;
  for (const Notification& notification : notifications) {
    // Keeps the rule that stored alerts have data; Remove dereferences it without a check.
    if (!notification.Data) continue;
    std::vector<Notification>& alerts = _notifications[&notification.Data->GetType()];
    // Scripts send a notification again, under its id, to change it.
    std::erase_if(alerts, [&](const Notification& alert) { return alert.Id == notification.Id; });
    // A changed alert moves to the end of its list: after A and B, a new A gives B, A.
    alerts.push_back(notification);
  }
  _eventManager.Publish(AlertNotificationEventArgs());
}

bool AlertNotificationManager::DeactivateAlert(std::span<const DataPtr> notificationDataList) {
  std::vector<core::UniqueId> removedIds;
  // Null entries are skipped. Only alerts of exactly the same class are compared, and all equal
  // ones are removed.
  for (const DataPtr& data : notificationDataList)
    if (data)
      Remove(
          data->GetType(), [&](const auto& alert) { return alert.Equals(*data); }, removedIds);
  return MarkAsRead(removedIds);
}

bool AlertNotificationManager::DeactivateAlert(const engine::TypeInfo& dataType,
                                               engine::FunctionRef<bool(const core::INotificationData&)> condition) {
  std::vector<core::UniqueId> removedIds;
  Remove(dataType, condition, removedIds);
  return MarkAsRead(removedIds);
}

void AlertNotificationManager::Remove(const engine::TypeInfo& dataType,
                                      engine::FunctionRef<bool(const core::INotificationData&)> condition,
                                      std::vector<core::UniqueId>& removedIds) {
  std::vector<Notification>* alerts = _notifications.Find(&dataType);
  if (!alerts) return;
  // The predicate also collects the ids. It is applied once to each alert, so no id is added
  // twice, and it reads the id while the alert is still intact.
  std::erase_if(*alerts, [&](const Notification& alert) {
    if (!condition(*alert.Data)) return false;
    removedIds.push_back(alert.Id);
    return true;
  });
}

bool AlertNotificationManager::MarkAsRead(const std::vector<core::UniqueId>& removedIds) {
  // Without a match there is no signal. Otherwise the alerts are already out of the map, so
  // listeners that query them see the new state.
  if (removedIds.empty()) return false;
  _clientNotificationManager.MarkNotificationsAsRead(removedIds);
  _eventManager.Publish(AlertNotificationEventArgs());
  return true;
}

std::vector<AlertNotificationManager::DataPtr> AlertNotificationManager::GetAlerts(const engine::TypeInfo& dataType,
                                                                                   bool withDerived) const {
  std::vector<DataPtr> data;
  // The result is grouped by class, so with derived classes it doesn't follow the order of
  // arrival.
  for (const auto& [type, alerts] : _notifications)
    if (withDerived ? type->IsA(dataType) : type == &dataType)
      for (const Notification& alert : alerts) data.push_back(alert.Data);
  return data;
}

}  // namespace meta
