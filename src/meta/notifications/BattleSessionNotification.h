#pragma once

#include "core/events/NotificationData.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "meta/notifications/PopupNotificationConfiguration.h"

namespace meta {

// Shows a text during a raid.
class BattleSessionNotification final : public core::INotificationData, public core::IMarkAsReadOnSessionFinished {
 public:
  ENGINE_TYPE(BattleSessionNotification)
  core::LocalizedReference Text;
  core::UniqueId NpcBioId;  // the speaker; empty: none
  int32_t Priority = 0;
  PopupNotificationColor Color = PopupNotificationColor::Neutral;
  bool IsPinned = false;
  float Duration = 0;  // seconds
  int32_t PinOrder = 0;

  // Ignores the durations.
  bool Equals(const core::INotificationData& other) const override;
};

}  // namespace meta
