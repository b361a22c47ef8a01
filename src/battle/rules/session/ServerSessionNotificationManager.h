#pragma once

#include <cstdint>
#include <span>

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

// What the players of a session still have to read, from the time when they come until they are reported. They are told
// of everything new, and tell what they have read.
class ServerSessionNotificationManager final : private core::GenericOperationHandler<PlayerReadNotificationsMessage> {
 public:
  // Both have to outlive it.
  ServerSessionNotificationManager(core::OperationProcessor& operationProcessor, const BattleSession& battleSession);
  ~ServerSessionNotificationManager() override;

  void SetInitialNotificationsForPlayer(int32_t playerId, meta::AccountNotifications notifications) {
    _playersNotifications.Set(playerId, std::move(notifications));
  }
  bool HasNotificationsForPlayer(int32_t playerId) const { return _playersNotifications.Has(playerId); }
  // An Error in the log, and none, when nobody has set them.
  meta::AccountNotifications GetNotifications(int32_t playerId);
  // Who isn't connected gets them when he comes back, but for those that aren't kept.
  void AddNotifications(int32_t playerId, std::span<const meta::Notification> newNotifications);
  void MarkNotificationsAsRead(int32_t playerId, std::span<const core::UniqueId> notificationIds);
  // Puts them into the report, and forgets them. An Error in the log when there are none.
  void AccountFinishedSession(int32_t playerId, meta::AccountFinishedSessionParameter& parameter);

 private:
  void HandleOperation(const PlayerReadNotificationsMessage& message, const core::ConnectionIdPtr& sender) override;
  // Null, and an Error in the log, when nobody has set them.
  meta::AccountNotifications* Find(int32_t playerId);

  core::OperationProcessor& _operationProcessor;
  const BattleSession& _battleSession;
  engine::OrderedMap<int32_t, meta::AccountNotifications> _playersNotifications;
};

}  // namespace battle
