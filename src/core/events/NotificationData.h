#pragma once

#include <memory>

#include "core/events/GameEventArgs.h"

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

// Brings an event from a script of the battle server to a client, which publishes it on its own event bus.
class ScriptingGameEventNotification final : public INotificationData, public IMarkAsReadOnSessionFinished {
 public:
  ENGINE_TYPE(ScriptingGameEventNotification)
  std::shared_ptr<const ScriptingGameEventArgs> ScriptingEvent;

  bool Equals(const INotificationData& other) const override { return this == &other; }
};

}  // namespace core
