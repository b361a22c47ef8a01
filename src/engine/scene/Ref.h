#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace engine {

// What a Ref can name: scene objects and components. Main thread only, as all of the scene.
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

  mutable uint32_t _slot = 0;  // given with the first reference
  RefTarget* _copy = nullptr;  // set while the tree is copied that this belongs to
};

// A weak reference, whatever it is to.
class AnyRef {
 public:
  using ValueFamily = AnyRef;

  AnyRef() = default;
  explicit AnyRef(const RefTarget* target);

  // Null once the target is freed. An object that is being destroyed is still found until the frame's end.
  RefTarget* Target() const;
  explicit operator bool() const { return Target() != nullptr; }

  // By identity, also after the target's end: what is dead can still be removed from maps.
  friend bool operator==(const AnyRef&, const AnyRef&) = default;
  size_t Hash() const { return std::hash<uint64_t>()(uint64_t{_generation} << 32 | _slot); }

 private:
  uint32_t _slot = 0;
  uint32_t _generation = 0;
};

namespace detail {
// The part of an object that is of that class or interface.
void* PartOf(RefTarget* target, const TypeInfo& type);
}  // namespace detail

// Names a scene object, a component or an interface of one, without keeping it alive. Fields, closures and pools hold
// these, never pointers: what Get() gives is good until the next callback or structural change.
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

 private:
  static const RefTarget* ToTarget(T* object) {
    if constexpr (std::is_base_of_v<RefTarget, T>) {
      return object;
    } else {
      return dynamic_cast<const RefTarget*>(object);
    }
  }
};

// A list of callbacks, each kept with the object that receives it: those of dead receivers are passed over. Raising
// walks the list as it was at the call, without handlers that were removed meanwhile.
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
  // All that the receiver added.
  void Remove(const RefTarget* receiver) {
    if (!_list) return;
    const AnyRef removed(receiver);
    for (const auto& entry : *_list)
      if (entry->receiver == removed) entry->receiver = {};
  }

  void Raise(Args... args) const {
    const std::shared_ptr<List> list = _list;  // keeps the handlers, should this object go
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

  // A list that no call is walking.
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
