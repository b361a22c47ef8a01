#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace engine {

// The base of objects that a Ref can refer to: scene objects and components. Main thread only, like the whole scene.
class RefTarget {
 public:
  RefTarget() = default;
  RefTarget(const RefTarget&) = delete;
  RefTarget& operator=(const RefTarget&) = delete;
  virtual ~RefTarget();

  virtual const TypeInfo& GetType() const = 0;

 private:
  friend class AnyRef;
  friend class TreeCopy;

  mutable uint32_t _slot = 0;  // assigned with the first reference
  RefTarget* _copy = nullptr;  // only set while the object's tree is being copied
};

// A weak reference to any type of target.
class AnyRef {
 public:
  using ValueFamily = AnyRef;

  AnyRef() = default;
  explicit AnyRef(const RefTarget* target);

  // Null when the target was freed. An object that is being destroyed can still be found until the end of the frame.
  RefTarget* Target() const;
  explicit operator bool() const { return Target() != nullptr; }

  // Compares the identity, even after the target's end: so references to destroyed objects can be removed from maps.
  friend bool operator==(const AnyRef&, const AnyRef&) = default;
  size_t Hash() const { return std::hash<uint64_t>()(uint64_t{_generation} << 32 | _slot); }

 private:
  uint32_t _slot = 0;
  uint32_t _generation = 0;
};

namespace detail {
// The part of an object with that class or interface.
void* PartOf(RefTarget* target, const TypeInfo& type);
[[noreturn]] void ThrowNullReference(const TypeInfo& type);
}  // namespace detail

// A weak reference to a scene object, a component or one of its interfaces. Use it in fields, closures and pools
// instead of pointers: the result of Get() is only valid until the next callback or change of the scene.
template <class T>
class Ref : public AnyRef {
 public:
  using ValueTarget = T;

  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : AnyRef(ToTarget(object)) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : AnyRef(other) {}

  T* Get() const {
    if constexpr (std::is_base_of_v<RefTarget, T>) {
      return static_cast<T*>(Target());
    } else {
      return static_cast<T*>(detail::PartOf(Target(), T::StaticType()));
    }
  }
  // Throw std::logic_error when Get() is null: a reference that a template leaves out costs one component, not the
  // program.
  T& operator*() const {
    T* object = Get();
    if (!object) detail::ThrowNullReference(T::StaticType());
    return *object;
  }
  T* operator->() const { return &**this; }

 private:
  static const RefTarget* ToTarget(T* object) {
    if constexpr (std::is_base_of_v<RefTarget, T>) {
      return object;
    } else {
      return dynamic_cast<const RefTarget*>(object);
    }
  }
};

// A list of callbacks with their receivers. Callbacks of destroyed receivers are skipped. Raise calls the callbacks
// that were in the list at the start, except removed ones.
template <class... Args>
class HandlerList {
 public:
  using Handler = std::function<void(Args...)>;

  HandlerList() = default;
  HandlerList(HandlerList&&) noexcept = default;
  HandlerList& operator=(HandlerList&&) noexcept = default;

  void Add(const RefTarget* receiver, Handler handler) {
    List& list = OwnList();
    std::erase_if(list, [](const auto& entry) { return !entry->receiver; });
    list.push_back(std::make_shared<Entry>(AnyRef(receiver), std::move(handler)));
  }
  // Removes all callbacks of the receiver.
  void Remove(const RefTarget* receiver) {
    if (!_list) return;
    const AnyRef removed(receiver);
    for (const auto& entry : *_list)
      if (entry->receiver == removed) entry->receiver = {};
  }

  void Raise(Args... args) const {
    const std::shared_ptr<List> list = _list;  // keeps the callbacks alive if this object is destroyed
    if (!list) return;
    for (const auto& entry : *list)
      if (entry->receiver) entry->handler(args...);
  }

 private:
  struct Entry {
    Entry(AnyRef r, Handler h) : receiver(r), handler(std::move(h)) {}
    AnyRef receiver;
    Handler handler;
  };
  using List = std::vector<std::shared_ptr<Entry>>;

  // Returns a list that isn't being used by any call.
  List& OwnList() {
    if (!_list) {
      _list = std::make_shared<List>();
    } else if (_list.use_count() > 1) {
      _list = std::make_shared<List>(*_list);
    }
    return *_list;
  }

  std::shared_ptr<List> _list;
};

}  // namespace engine

template <>
struct std::hash<engine::AnyRef> {
  size_t operator()(const engine::AnyRef& ref) const { return ref.Hash(); }
};
template <class T>
struct std::hash<engine::Ref<T>> : std::hash<engine::AnyRef> {};
