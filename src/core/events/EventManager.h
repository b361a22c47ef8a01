#pragma once

#include <cstdint>
#include <vector>

#include "core/events/EventBus.h"
#include "core/events/EventHandlers.h"
#include "core/events/EventQueue.h"

namespace core {

// The event bus of a game loop. Main thread only: who learns something on a worker hands it over by PostToMain.
//
//   events.Subscribe<OutOfFuelInGeneratorEventArgs>([this](const auto&) { ShowPowerOff(); }, this);
//   events.Publish(OutOfFuelInGeneratorEventArgs());
//   events.UnsubscribeByKey(this);
class EventManager final : public IEventPublisher, public IEventSubscriber {
 public:
  EventManager();

  // Once a frame, by the owner.
  void Update();
  // Delivers what was published since the last call, and what handlers publish meanwhile. Delayed events wait until as
  // many seconds have passed in the calls after the one that they were published before or in. An exception of a
  // handler comes out here; what was still to be delivered is, with the next call.
  void ProcessEvents(float deltaTime);

  void UnsubscribeByKey(UnsubscribeKey unsubscribeKey) override { _handlers.RemoveByKey(unsubscribeKey); }

  // Finds states that leave subscriptions behind: the count is recorded before a state enters, and checked after it
  // has left.
  void RecordUnsubscribeKeysCount();
  void CheckAndEraseUnsubscribeKeysCount();

 protected:
  void Enqueue(SharedEvent eventArgs, float delay) override;
  void AddHandler(const engine::TypeInfo& type, Handler handler, UnsubscribeKey key) override;

 private:
  struct EventWithDelay {
    SharedEvent Args;
    int64_t HandleTick;  // that of the publication
    float Delay;         // seconds still to wait
  };

  EventQueue<EventWithDelay> _eventQueue;
  std::vector<EventWithDelay> _rescheduledEvents;  // of the running pass
  EventHandlers _handlers;
  std::vector<size_t> _subscribersByUnsubscribeKeyCount;
  int64_t _tick = 0;  // counts the passes
};

}  // namespace core
