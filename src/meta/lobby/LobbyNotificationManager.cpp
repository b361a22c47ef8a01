/*
 * Merges lists of notifications from the meta server into those the player already has and
 * publishes what is new. Tick and two events lead to RefreshNotifications, which lets one request
 * through at a time; its answer goes to SetNotifications, as does the first list from Initialize.
 * There Delay sorts out what is due later, and ComputeNextUpdate fixes when Tick acts next. If
 * that time comes while a request is still under way, Tick delivers the delayed notifications that
 * have become due.
 */
#include "meta/lobby/LobbyNotificationManager.h"

#include <algorithm>

#include "core/events/GameEvents.h"
#include "core/prefs/AccountPreferences.h"
#include "core/time/DateTimeUtils.h"
#include "meta/api/NotificationsApi.h"
#include "meta/api/ServiceSenders.h"
#include "meta/events/TrustedEvents.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/quests/QuestEvents.h"

namespace meta {

static const engine::Duration _nextUpdateDelay = engine::Duration::FromMinutes(1);

LobbyNotificationManager::LobbyNotificationManager(IMetaServiceSender& metaServiceSender,
                                                   core::EventManager& eventManager)
    : _metaServiceSender(metaServiceSender), _eventManager(eventManager) {
  // An answer under way may be older than the event, so a refused refresh is remembered and made
  // up for when RequestNotifications has its answer.
  const auto refresh = [this](const auto&) { _isOutdated = !RefreshNotifications(); };
  _eventManager.Subscribe<core::ForceUpdateNotificationsEventArgs>(refresh, this);
  _eventManager.Subscribe<QuestInfoChangedEventArgs>(refresh, this);
}

LobbyNotificationManager::~LobbyNotificationManager() {
  EndTasks();
  _eventManager.UnsubscribeByKey(this);
}

void LobbyNotificationManager::Initialize(const AccountNotifications& notifications) {
  SetNotifications(notifications.Notifications);
  _canRefresh = true;
}

void LobbyNotificationManager::Tick() {
  if (core::DateTimeUtils::UtcNow() < _nextUpdate) return;
  if (!RefreshNotifications()) UpdateDelayedNotifications();
}

bool LobbyNotificationManager::RefreshNotifications() {
  if (!_canRefresh) return false;
  // Cleared before the request starts: if the request finished at once, a later assignment would
  // overwrite the true that it sets and block further requests.
  _canRefresh = false;
  RequestNotifications();
  return true;
}

engine::Task<> LobbyNotificationManager::RequestNotifications() {
  core::AccountPreferences& preferences = core::AccountPreferences::Shared();
  GetNotificationsRequest request;
  request.LoginId = preferences.GetLoginId();
  request.ContentVersionId = preferences.GetContentVersionId();
  const GetNotificationsResponse response = co_await _metaServiceSender.Send(std::move(request));
  // Needed before the last step: RefreshNotifications would otherwise refuse, with _isOutdated
  // already cleared and the event lost.
  _canRefresh = true;
  if (response.ErrorInfo || !response.Notifications) {
    ComputeNextUpdate(core::DateTimeUtils::UtcNow());
  } else {
    SetNotifications(response.Notifications->Notifications);
  }
  if (std::exchange(_isOutdated, false)) RefreshNotifications();
}

void LobbyNotificationManager::SetNotifications(const std::vector<Notification>& notifications) {
  const engine::UtcTime now = core::DateTimeUtils::UtcNow();
  // Delayed notifications are rebuilt from the list, while entries of _notifications that the list
  // lacks stay.
  _delayedNotifications.clear();
  _nextUpdate = engine::UtcTime::Max();
  std::vector<Notification> newNotifications;
  for (const Notification& notification : notifications) {
    // Ids being reported as read are skipped too, since an answer can be older than the report.
    // Delay comes last because it stores the notification.
    const auto hasId = [&](const Notification& known) { return known.Id == notification.Id; };
    if (engine::As<ContentUpdateRequiredNotification>(notification.Data.get())) {
      _eventManager.Publish(ContentUpdateRequiredNotification::Event());
    } else if (std::ranges::count(_readNotifications, notification.Id) == 0 &&
               std::ranges::none_of(_notifications.Notifications, hasId) && !Delay(notification, now)) {
      newNotifications.push_back(notification);
      _notifications.Notifications.push_back(notification);
    }
  }
  if (!newNotifications.empty()) _eventManager.Publish(NewNotificationsEventArgs(std::move(newNotifications)));
  ComputeNextUpdate(now);
}

void LobbyNotificationManager::UpdateDelayedNotifications() {
  const engine::UtcTime now = core::DateTimeUtils::UtcNow();
  _nextUpdate = engine::UtcTime::Max();
  std::vector<Notification> due;
  // Delay appends to _delayedNotifications, so the loop runs over a list taken out of it.
  for (const Notification& notification : std::exchange(_delayedNotifications, {}))
    if (!Delay(notification, now)) due.push_back(notification);
  _notifications.Notifications.insert(_notifications.Notifications.end(), due.begin(), due.end());
  _eventManager.Publish(NewNotificationsEventArgs(std::move(due)));
  ComputeNextUpdate(now);
}

bool LobbyNotificationManager::Delay(const Notification& notification, engine::UtcTime utcNow) {
  const auto* delayed = dynamic_cast<const core::IDelayedDelivery*>(notification.Data.get());
  if (!delayed || delayed->CanDelivered(utcNow)) return false;
  _delayedNotifications.push_back(notification);
  _nextUpdate = std::min(_nextUpdate, delayed->GetDeliveryTimeUtc());
  return true;
}

void LobbyNotificationManager::ComputeNextUpdate(engine::UtcTime utcNow) {
  // With now at 12:00:00, a delivery at 12:00:20 stays, while one at 12:05:00, the maximum or a
  // time already past becomes 12:01:00.
  const engine::UtcTime latest = utcNow + _nextUpdateDelay;
  if (_nextUpdate <= utcNow || _nextUpdate > latest) _nextUpdate = latest;
}

void LobbyNotificationManager::MarkNotificationsAsRead(std::span<const core::UniqueId> notificationIds) {
  for (const core::UniqueId& id : notificationIds) {
    const auto read = std::ranges::find(_notifications.Notifications, id, &Notification::Id);
    // Ids without an entry get no event, but are still reported.
    if (read != _notifications.Notifications.end()) _eventManager.Publish(ReactOnNotificationEventArgs(read->Data));
  }
  _notifications.MarkNotificationsAsRead(notificationIds);
  // Copied, since the coroutine can outlive the memory behind the span.
  ReportAsRead({notificationIds.begin(), notificationIds.end()});
}

engine::Task<> LobbyNotificationManager::ReportAsRead(std::vector<core::UniqueId> notificationIds) {
  // An id in two overlapping reports is entered twice and each report erases one entry, so it
  // stays known as read until both have ended.
  _readNotifications.insert(_readNotifications.end(), notificationIds.begin(), notificationIds.end());
  MarkNotificationsAsReadRequest request;
  request.NotificationIds = notificationIds;
  co_await _metaServiceSender.Send(std::move(request));
  // Also after an error: notifications that the meta side still has will come again.
  for (const core::UniqueId& id : notificationIds) _readNotifications.erase(std::ranges::find(_readNotifications, id));
}

}  // namespace meta
