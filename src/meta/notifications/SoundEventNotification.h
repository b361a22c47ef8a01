#pragma once

#include "core/events/NotificationData.h"
#include "core/values/DataRecords.h"

namespace meta {

// Plays a sound of the map for the player, or stops it.
class SoundEventNotification final : public core::INotificationData, public core::IMarkAsReadOnSessionFinished {
 public:
  ENGINE_TYPE(SoundEventNotification)
  int32_t SoundEventId = 0;  // the id that objects of the map use for the sound
  float Volume = 0;
  bool Active = false;       // false: stops a looping sound
  uint32_t TickStarted = 0;  // may be in the future
  core::Vector3Data Position;

  // Compares only the ids of the sounds.
  bool Equals(const core::INotificationData& other) const override;
};

}  // namespace meta
