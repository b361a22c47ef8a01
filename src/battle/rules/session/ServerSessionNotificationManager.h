#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "battle/rules/session/NotificationMessages.h"
#include "core/wire/IOperationHandler.h"
#include "engine/base/OrderedMap.h"

namespace core {
class OperationProcessor;
}
namespace meta {
struct AccountFinishedSessionParameter;
}

namespace battle {

class BattleSession;

// The unread notifications of a session's players, from the moment when they join until their results are reported.
// Sends new notifications to the players, and receives which ones they have read.
class ServerSessionNotificationManager final : private core::GenericOperationHandler<PlayerReadNotificationsMessage> {
 public:
  // Both arguments have to outlive the manager.
  ServerSessionNotificationManager(core::OperationProcessor& operationProcessor, const BattleSession& battleSession);
  ~ServerSessionNotificationManager() override;

  void SetInitialNotificationsForPlayer(int32_t playerId, meta::AccountNotifications notifications);
  bool HasNotificationsForPlayer(int32_t playerId) const { return _playersNotifications.Has(playerId); }
  // Empty, with an error in the log, for players whose notifications were never set.
  meta::AccountNotifications GetNotifications(int32_t playerId);
  // Players who aren't connected get them when they return, except for notifications that aren't kept.
  void AddNotifications(int32_t playerId, std::span<const meta::Notification> newNotifications);
  // Reaches all players, also those who join later.
  void AddNotificationForEverybody(const meta::Notification& notification);
  void MarkNotificationsAsRead(int32_t playerId, std::span<const core::UniqueId> notificationIds);
  // Moves the player's notifications into the report. Logs an error when there are none.
  void AccountFinishedSession(int32_t playerId, meta::AccountFinishedSessionParameter& parameter);

 private:
  void HandleOperation(const PlayerReadNotificationsMessage& message, const core::ConnectionIdPtr& sender) override;
  // Null, with an error in the log, for players whose notifications were never set.
  meta::AccountNotifications* Find(int32_t playerId);

  core::OperationProcessor& _operationProcessor;
  const BattleSession& _battleSession;
  engine::OrderedMap<int32_t, meta::AccountNotifications> _playersNotifications;
  std::vector<meta::Notification> _forEverybody;
};

}  // namespace battle
