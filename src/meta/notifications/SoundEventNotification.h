#pragma once

#include "core/events/NotificationData.h"
#include "core/values/DataRecords.h"

namespace meta {

// Plays a sound of the map to the player, or silences it.
class SoundEventNotification final : public core::INotificationData, public core::IMarkAsReadOnSessionFinished {
 public:
  ENGINE_TYPE(SoundEventNotification)
  int32_t SoundEventId = 0;  // by which the objects of the map know it
  float Volume = 0;
  bool Active = false;       // false ends one that loops
  uint32_t TickStarted = 0;  // may lie ahead
  core::Vector3Data Position;

  // By the sound alone.
  bool Equals(const core::INotificationData& other) const override;
};

}  // namespace meta
