/*
 * Describes the notification that starts or stops a sound of the map, and compares two of them by
 * the sound they are about.
 */
#include "meta/notifications/SoundEventNotification.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void SoundEventNotification::Describe(engine::TypeBuilder<SoundEventNotification>& t) {
  t.TypeId("SoundEventNotification").Implements<core::INotificationData, core::IMarkAsReadOnSessionFinished>();
  // Keys 0 to 4 are each used once; a new field needs an unused number.
  t.Field("SoundEventId", &SoundEventNotification::SoundEventId).Key(0);
  t.Field("Volume", &SoundEventNotification::Volume).Key(1);
  t.Field("Active", &SoundEventNotification::Active).Key(2);
  t.Field("TickStarted", &SoundEventNotification::TickStarted).Key(3);
  t.Field("Position", &SoundEventNotification::Position).Key(4);
}

bool SoundEventNotification::Equals(const core::INotificationData& other) const {
  const auto* notification = engine::As<SoundEventNotification>(&other);
  // Starting sound 12 and stopping it are therefore equal, whatever their volume, position or
  // tick.
  return notification && notification->SoundEventId == SoundEventId;
}

}  // namespace meta
