#pragma once

#include <memory>

#include "core/events/NotificationData.h"

namespace meta {

// The alerts of a client: what still deserves the player's attention, and is marked in the screens until it was looked
// at.
class IAlertNotificationManager {
 public:
  virtual ~IAlertNotificationManager() = default;

  // As if the meta side had sent it.
  virtual void PublishNotification(std::shared_ptr<const core::INotificationData> data) = 0;
  // Ends all alerts whose data is exactly of that class. False when there were none.
  template <class TData>
  bool DeactivateAlert() {
    return DeactivateAlert(TData::StaticType());
  }

 protected:
  virtual bool DeactivateAlert(const engine::TypeInfo& dataType) = 0;
};

}  // namespace meta
