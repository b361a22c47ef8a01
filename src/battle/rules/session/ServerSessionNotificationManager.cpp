/*
 * Keeps a list of notifications for each player on the server and passes new ones on to connected
 * players at once. A list starts with SetInitialNotificationsForPlayer, grows through
 * AddNotifications, is marked by the clients' read messages, and leaves the map in
 * AccountFinishedSession, which hands it to the report. Notifications for everybody are also
 * stored apart, so that lists set later include them.
 */
#include "battle/rules/session/ServerSessionNotificationManager.h"

#include "battle/rules/session/BattleSession.h"
#include "core/wire/OperationProcessor.h"
#include "engine/log/Log.h"
#include "meta/api/GameSessionApi.h"
#include "meta/quests/messages/QuestNotification.h"
#include "net/rpc/RpcConnectionId.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("ServerSessionNotificationManager");

ServerSessionNotificationManager::ServerSessionNotificationManager(core::OperationProcessor& operationProcessor,
                                                                   const BattleSession& battleSession)
    : _operationProcessor(operationProcessor), _battleSession(battleSession) {
  _operationProcessor.RegisterOperationHandler(*this);
}

ServerSessionNotificationManager::~ServerSessionNotificationManager() {
  // The processor outlives the manager, so it would keep a dangling handler without this.
  _operationProcessor.UnregisterOperationHandler(*this);
}

void ServerSessionNotificationManager::SetInitialNotificationsForPlayer(int32_t playerId,
                                                                        meta::AccountNotifications notifications) {
  // Players who join late get the earlier broadcasts here, since AddNotificationForEverybody
  // reaches only the lists that exist when it is called.
  notifications.AddNotifications(_forEverybody);
  _playersNotifications.Set(playerId, std::move(notifications));
}

meta::AccountNotifications* ServerSessionNotificationManager::Find(int32_t playerId) {
  meta::AccountNotifications* notifications = _playersNotifications.Find(playerId);
  if (!notifications)
    kLog.Error("Notifications either didn't set or already removed, return empty notifications (playerId={playerId})",
               playerId);
  return notifications;
}

meta::AccountNotifications ServerSessionNotificationManager::GetNotifications(int32_t playerId) {
  const meta::AccountNotifications* notifications = Find(playerId);
  return notifications ? *notifications : meta::AccountNotifications();
}

void ServerSessionNotificationManager::AddNotifications(int32_t playerId,
                                                        std::span<const meta::Notification> newNotifications) {
  if (meta::AccountNotifications* notifications = Find(playerId)) notifications->AddNotifications(newNotifications);
  // Storing and sending are independent: without a connection the notifications are just stored,
  // and without a stored list they are still sent.
  const engine::Entity connection = _battleSession.GetPlayerConnection(playerId);
  if (!connection) return;
  NewNotificationsMessage message;
  message.Notifications.assign(newNotifications.begin(), newNotifications.end());
  _operationProcessor.Send(message, net::RpcConnectionId::Of(connection));
}

void ServerSessionNotificationManager::AddNotificationForEverybody(const meta::Notification& notification) {
  _forEverybody.push_back(notification);
  // AddNotifications changes a list but adds or removes no map entry, so the iteration stays
  // valid. The span covers the single notification without copying it.
  for (const auto& [playerId, notifications] : _playersNotifications) AddNotifications(playerId, {&notification, 1});
}

void ServerSessionNotificationManager::MarkNotificationsAsRead(int32_t playerId,
                                                               std::span<const core::UniqueId> notificationIds) {
  if (meta::AccountNotifications* notifications = Find(playerId))
    notifications->MarkNotificationsAsRead(notificationIds);
}

void ServerSessionNotificationManager::HandleOperation(const PlayerReadNotificationsMessage& message,
                                                       const core::ConnectionIdPtr& sender) {
  // The message names no player, so the player comes from the connection; -1 means that it belongs
  // to nobody in the session.
  const int32_t playerId = _battleSession.FindPlayerIdByConnection(net::RpcConnectionId::EntityOf(sender));
  if (playerId == -1) return kLog.Error("Operation sender is not recognized");
  MarkNotificationsAsRead(playerId, message.NotificationIds);
}

// True for data whose type is marked for it, and for quest notifications of an objective's partial
// progress. A quest's ObjectiveCompleted doesn't match the second condition.
static bool EndsWithSession(const core::INotificationData& data) {
  const auto* quest = engine::As<meta::QuestNotification>(&data);
  return data.GetType().IsA<core::IMarkAsReadOnSessionFinished>() ||
         (quest && quest->Type == meta::QuestNotificationType::ObjectiveChanged);
}

void ServerSessionNotificationManager::AccountFinishedSession(int32_t playerId,
                                                              meta::AccountFinishedSessionParameter& parameter) {
  meta::AccountNotifications* notifications = _playersNotifications.Find(playerId);
  if (!notifications)
    return kLog.Error(
        "No notifications for player at AccountFinishedSession (playerId={playerId};AccountId={AccountId})", playerId,
        parameter.AccountId);
  // The ids have to be gathered before the list is moved out below. The notifications themselves
  // stay in the list that is reported.
  for (const meta::Notification& notification : notifications->Notifications)
    if (notification.Data && EndsWithSession(*notification.Data))
      parameter.RemovedNotifications.push_back(notification.Id);
  parameter.Notifications = std::move(*notifications);
  // From here on HasNotificationsForPlayer is false, and a second call for the player ends at the
  // error above.
  _playersNotifications.Erase(playerId);
}

}  // namespace battle
