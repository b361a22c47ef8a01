#pragma once

#include <cstdint>

#include "engine/base/OrderedMap.h"
#include "meta/notifications/AccountNotifications.h"

namespace meta {
struct AccountFinishedSessionParameter;
}

namespace battle {

// What the players of a session still have to read.
class ServerSessionNotificationManager {
 public:
  void SetInitialNotificationsForPlayer(int32_t playerId, meta::AccountNotifications notifications) {
    _playersNotifications.Set(playerId, std::move(notifications));
  }
  // An Error in the log, and none, when nobody has set them.
  meta::AccountNotifications GetNotifications(int32_t playerId) const;
  // Puts them into the report, and forgets them. An Error in the log when there are none.
  void AccountFinishedSession(int32_t playerId, meta::AccountFinishedSessionParameter& parameter);

 private:
  engine::OrderedMap<int32_t, meta::AccountNotifications> _playersNotifications;
};

}  // namespace battle
