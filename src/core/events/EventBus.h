#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <string>
#include <typeinfo>
#include <utility>

#include "core/events/GameEventArgs.h"

// What feature code sees of an event bus.
namespace core {

// A class with a description of its own.
template <class T>
concept GameEvent = std::derived_from<T, GameEventArgs> && requires(engine::TypeBuilder<T>& t) {
  T::Describe(t);
};

using SharedEvent = std::shared_ptr<const GameEventArgs>;

namespace detail {
// Memory of past events, so that new ones needn't be allocated.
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

// Publishing only queues the event; the bus delivers it later, by the class that the object really has.
class IEventPublisher {
 public:
  virtual ~IEventPublisher() = default;

  template <GameEvent T>
  void Publish(T eventArgs) {
    PublishWithDelay(std::move(eventArgs), 0);
  }
  // After that many seconds.
  template <GameEvent T>
  void PublishWithDelay(T eventArgs, float delay) {
    Enqueue(std::allocate_shared<T>(detail::EventAllocator<T>(), std::move(eventArgs)), delay);
  }
  // For events whose class the publisher doesn't know.
  void Publish(SharedEvent eventArgs) { Enqueue(std::move(eventArgs), 0); }
  void PublishWithDelay(SharedEvent eventArgs, float delay) { Enqueue(std::move(eventArgs), delay); }

 protected:
  virtual void Enqueue(SharedEvent eventArgs, float delay) = 0;
};

// The object in whose name somebody subscribes, as a rule `this`. Give the same pointer, of the same class, to
// unsubscribe.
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

  // Handlers of an abstract class are never called: subscribe to the classes of the events themselves, or to a concrete
  // base.
  template <GameEvent T>
  void Subscribe(std::function<void(const T&)> eventHandler, UnsubscribeKey eventHandlerUnsubscribeKey) {
    Handler handler;
    if (eventHandler)
      handler = [call = std::move(eventHandler)](const GameEventArgs& eventArgs) {
        call(static_cast<const T&>(eventArgs));
      };
    AddHandler(T::StaticType(), std::move(handler), eventHandlerUnsubscribeKey);
  }
  // Ends all subscriptions of that key, at once, also within a handler.
  virtual void UnsubscribeByKey(UnsubscribeKey unsubscribeKey) = 0;

 protected:
  using Handler = std::function<void(const GameEventArgs&)>;
  virtual void AddHandler(const engine::TypeInfo& type, Handler handler, UnsubscribeKey key) = 0;
};

}  // namespace core
