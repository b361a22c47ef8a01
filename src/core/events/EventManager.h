#pragma once

#include <cstdint>
#include <vector>

#include "core/events/EventBus.h"
#include "core/events/EventHandlers.h"
#include "core/events/EventQueue.h"

namespace core {

// The event bus of a game loop. Main thread only: worker threads have to publish through PostToMain.
//
//   events.Subscribe<OutOfFuelInGeneratorEventArgs>([this](const auto&) { ShowPowerOff(); }, this);
//   events.Publish(OutOfFuelInGeneratorEventArgs());
//   events.UnsubscribeByKey(this);
class EventManager final : public IEventPublisher, public IEventSubscriber {
 public:
  EventManager();

  // The owner calls it once a frame.
  void Update();
  // Delivers the events since the last call, and those that handlers publish meanwhile. The delay of an event starts
  // with the call after its publication. An exception in a handler is thrown here; the remaining events are then
  // delivered by the next call.
  void ProcessEvents(float deltaTime);

  void UnsubscribeByKey(UnsubscribeKey unsubscribeKey) override { _handlers.RemoveByKey(unsubscribeKey); }

  // Detect states that don't unsubscribe: record the number of keys before a state enters, and check it after the state
  // has left.
  void RecordUnsubscribeKeysCount();
  void CheckAndEraseUnsubscribeKeysCount();

 protected:
  void Enqueue(SharedEvent eventArgs, float delay) override;
  void AddHandler(const engine::TypeInfo& type, Handler handler, UnsubscribeKey key) override;

 private:
  struct EventWithDelay {
    SharedEvent Args;
    int64_t HandleTick;  // the tick of the publication
    float Delay;         // seconds left
  };

  EventQueue<EventWithDelay> _eventQueue;
  std::vector<EventWithDelay> _rescheduledEvents;  // the delayed events of the running pass
  EventHandlers _handlers;
  std::vector<size_t> _subscribersByUnsubscribeKeyCount;
  int64_t _tick = 0;  // the number of passes
};

}  // namespace core
