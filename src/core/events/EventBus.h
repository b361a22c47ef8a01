#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <string>
#include <typeinfo>
#include <utility>

#include "core/events/GameEventArgs.h"

// The interfaces of an event bus for features.
namespace core {

// An event class needs a description of its own.
template <class T>
concept GameEvent = std::derived_from<T, GameEventArgs> && requires(engine::TypeBuilder<T>& t) {
  T::Describe(t);
};

using SharedEvent = std::shared_ptr<const GameEventArgs>;

namespace detail {
// Reuse the memory of past events for new ones.
void* TakeEventMemory(size_t size);
void GiveEventMemoryBack(void* memory, size_t size);

template <class T>
struct EventAllocator {
  using value_type = T;
  EventAllocator() = default;
  template <class U>
  EventAllocator(const EventAllocator<U>&) {}
  T* allocate(size_t count) { return static_cast<T*>(TakeEventMemory(count * sizeof(T))); }
  void deallocate(T* memory, size_t count) { GiveEventMemoryBack(memory, count * sizeof(T)); }
  friend bool operator==(EventAllocator, EventAllocator) { return true; }
};
}  // namespace detail

// Publishing queues the event; the bus delivers it later, to the handlers of the object's actual class.
class IEventPublisher {
 public:
  virtual ~IEventPublisher() = default;

  template <GameEvent T>
  void Publish(T eventArgs) {
    PublishWithDelay(std::move(eventArgs), 0);
  }
  // Publishes the event after `delay` seconds.
  template <GameEvent T>
  void PublishWithDelay(T eventArgs, float delay) {
    Enqueue(std::allocate_shared<T>(detail::EventAllocator<T>(), std::move(eventArgs)), delay);
  }
  // For publishers that don't know the event's class.
  void Publish(SharedEvent eventArgs) { Enqueue(std::move(eventArgs), 0); }
  void PublishWithDelay(SharedEvent eventArgs, float delay) { Enqueue(std::move(eventArgs), delay); }

 protected:
  virtual void Enqueue(SharedEvent eventArgs, float delay) = 0;
};

// Identifies the owner of a subscription, usually `this`. Use
// the same pointer, of the same class, for unsubscribing.
class UnsubscribeKey {
 public:
  template <class T>
  UnsubscribeKey(const T* object) : _object(object), _type(object ? &typeid(*object) : nullptr) {}

  const void* Object() const { return _object; }
  std::string TypeName() const;

 private:
  const void* _object;
  const std::type_info* _type;
};

class IEventSubscriber {
 public:
  virtual ~IEventSubscriber() = default;

  // Handlers of an abstract class are never called: subscribe to the classes of the events, or to a concrete base
  // class.
  template <GameEvent T>
  void Subscribe(std::function<void(const T&)> eventHandler, UnsubscribeKey eventHandlerUnsubscribeKey) {
    Handler handler;
    if (eventHandler)
      handler = [call = std::move(eventHandler)](const GameEventArgs& eventArgs) {
        call(static_cast<const T&>(eventArgs));
      };
    AddHandler(T::StaticType(), std::move(handler), eventHandlerUnsubscribeKey);
  }
  // Ends all subscriptions with that key at once, even inside a handler.
  virtual void UnsubscribeByKey(UnsubscribeKey unsubscribeKey) = 0;

 protected:
  using Handler = std::function<void(const GameEventArgs&)>;
  virtual void AddHandler(const engine::TypeInfo& type, Handler handler, UnsubscribeKey key) = 0;
};

}  // namespace core
