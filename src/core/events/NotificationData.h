#pragma once

#include <memory>

#include "core/events/GameEventArgs.h"
#include "engine/base/Time.h"

namespace core {

// What a notification to the player tells; each kind is a class of its own.
class INotificationData {
 public:
  ENGINE_INTERFACE(INotificationData)
  // Whether both are the same alert.
  virtual bool Equals(const INotificationData& other) const = 0;
};

// The mark of notifications that mean nothing after the raid: when it ends for the player, they are taken off his list.
class IMarkAsReadOnSessionFinished {
 public:
  ENGINE_INTERFACE(IMarkAsReadOnSessionFinished)
};

// The mark of notifications that wait for their time before the player sees them.
class IDelayedDelivery {
 public:
  virtual ~IDelayedDelivery() = default;
  virtual engine::UtcTime GetDeliveryTimeUtc() const = 0;
  bool CanDelivered(engine::UtcTime utcNow) const { return GetDeliveryTimeUtc() <= utcNow; }
};

// A notification about one quest, letter, module ..., by which alerts are found.
template <class Key>
class ICompareNotificationData {
 public:
  virtual ~ICompareNotificationData() = default;
  virtual bool CompareData(const Key& key) const = 0;
};

// Brings an event from a script of the battle server to a client, which publishes it on its own event bus.
class ScriptingGameEventNotification final : public INotificationData, public IMarkAsReadOnSessionFinished {
 public:
  ENGINE_TYPE(ScriptingGameEventNotification)
  std::shared_ptr<const ScriptingGameEventArgs> ScriptingEvent;

  bool Equals(const INotificationData& other) const override { return this == &other; }
};

}  // namespace core
