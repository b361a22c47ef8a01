#include "battle/session/ServerSessionNotificationManager.h"

#include "engine/log/Log.h"

namespace battle {

static const engine::Logger _logger = engine::Logger::Get("ServerSessionNotificationManager");

meta::AccountNotifications ServerSessionNotificationManager::GetNotifications(int32_t playerId) const {
  if (const meta::AccountNotifications* notifications = _playersNotifications.Find(playerId)) return *notifications;
  _logger.Error("Notifications either didn't set or already removed, return empty notifications (playerId={playerId})",
                playerId);
  return {};
}

}  // namespace battle
