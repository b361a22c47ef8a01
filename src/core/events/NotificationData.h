#pragma once

#include <memory>

#include "core/events/GameEventArgs.h"
#include "engine/base/Time.h"

namespace core {

// The content of a notification to the player. Each type of notification has a class of its own.
class INotificationData {
 public:
  ENGINE_INTERFACE(INotificationData)
  // Whether both notifications are about the same event.
  virtual bool Equals(const INotificationData& other) const = 0;
};

// Marks notifications that are removed when the player's raid ends.
class IMarkAsReadOnSessionFinished {
 public:
  ENGINE_INTERFACE(IMarkAsReadOnSessionFinished)
};

// Marks notifications that the player sees only after some time.
class IDelayedDelivery {
 public:
  virtual ~IDelayedDelivery() = default;
  virtual engine::UtcTime GetDeliveryTimeUtc() const = 0;
  bool CanDelivered(engine::UtcTime utcNow) const { return GetDeliveryTimeUtc() <= utcNow; }
};

// A notification about a certain object, such as a quest, letter or module. The key identifies the object.
template <class Key>
class ICompareNotificationData {
 public:
  virtual ~ICompareNotificationData() = default;
  virtual bool CompareData(const Key& key) const = 0;
};

// Sends an event from a script of the battle server to a client, which publishes it on its own event bus.
class ScriptingGameEventNotification final : public INotificationData, public IMarkAsReadOnSessionFinished {
 public:
  ENGINE_TYPE(ScriptingGameEventNotification)
  std::shared_ptr<const ScriptingGameEventArgs> ScriptingEvent;

  bool Equals(const INotificationData& other) const override { return this == &other; }
};

}  // namespace core
