/*
 * Hands out copies of a player's notifications during the session; AccountFinishedSession then
 * moves the originals into the report and forgets the player, after which both methods log an
 * error for that id.
 */
#include "battle/session/ServerSessionNotificationManager.h"

#include "engine/log/Log.h"
#include "meta/api/GameSessionApi.h"

namespace battle {

static const engine::Logger _logger = engine::Logger::Get("ServerSessionNotificationManager");

meta::AccountNotifications ServerSessionNotificationManager::GetNotifications(int32_t playerId) const {
  if (const meta::AccountNotifications* notifications = _playersNotifications.Find(playerId)) return *notifications;
  _logger.Error("Notifications either didn't set or already removed, return empty notifications (playerId={playerId})",
                playerId);
  return {};
}

void ServerSessionNotificationManager::AccountFinishedSession(int32_t playerId,
                                                              meta::AccountFinishedSessionParameter& parameter) {
  meta::AccountNotifications* notifications = _playersNotifications.Find(playerId);
  if (!notifications) return _logger.Error("No notifications to report (playerId={playerId})", playerId);
  for (const meta::Notification& notification : notifications->Notifications)
    if (notification.Data && notification.Data->GetType().IsA<core::IMarkAsReadOnSessionFinished>())
      parameter.RemovedNotifications.push_back(notification.Id);
  // The ids have to be collected before this move, which takes the contents away. Marked
  // notifications go into the report as well; RemovedNotifications only names them.
  parameter.Notifications = std::move(*notifications);
  _playersNotifications.Erase(playerId);
}

}  // namespace battle
