#include "core/events/EventManager.h"

#include <utility>

#include "engine/base/Error.h"
#include "engine/process/FrameClock.h"

namespace core {

namespace {

const engine::Logger kLog = engine::Logger::Get("EventSystem");

}

EventManager::EventManager() : _handlers(kLog) {}

void EventManager::Update() {
  ProcessEvents(engine::FrameClock::Get().UnscaledDelta());
}

void EventManager::ProcessEvents(float deltaTime) {
  const engine::ScopeGuard finishPass([this] {
    for (EventWithDelay& event : _rescheduledEvents) _eventQueue.Push(std::move(event));
    _rescheduledEvents.clear();
    ++_tick;
  });
  while (!_eventQueue.IsEmpty()) {
    EventWithDelay event = _eventQueue.Take();
    if (event.HandleTick != _tick) event.Delay -= deltaTime;
    if (event.Delay > 0) {
      _rescheduledEvents.push_back(std::move(event));
    } else {
      _handlers.Deliver(*event.Args);
    }
  }
}

void EventManager::Enqueue(SharedEvent eventArgs, float delay) {
  if (!eventArgs) throw engine::ArgumentNull("eventArgs");
  _eventQueue.Push({std::move(eventArgs), _tick, delay});
}

void EventManager::AddHandler(const engine::TypeInfo& type, Handler handler, UnsubscribeKey key) {
  _handlers.Add(type, std::move(handler), key);
}

void EventManager::RecordUnsubscribeKeysCount() {
  _subscribersByUnsubscribeKeyCount.push_back(_handlers.KeysCount());
}

void EventManager::CheckAndEraseUnsubscribeKeysCount() {
  if (_subscribersByUnsubscribeKeyCount.empty()) return;
  const size_t count = _subscribersByUnsubscribeKeyCount.back();
  _subscribersByUnsubscribeKeyCount.pop_back();
  if (count != _handlers.KeysCount())
    kLog.Error("UnsubscribeKeysCount mismatch ({Count} != {ActualCount}). Types: {Types}", count, _handlers.KeysCount(),
               _handlers.KeyTypes());
}

}  // namespace core
