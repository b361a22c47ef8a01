#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"

namespace core {

// Lends objects that are needed for a moment only, so that steady work allocates nothing:
//
//   auto found = ObjectPool<std::vector<Item*>>::Get();
//   FindItems(filter, *found);
//
// There is one pool for each type. An object is always handed out empty: those with a clear() or Clear() are cleared
// when they come back. Main thread only; pools grow to what was out at the same time and are never freed.
template <class T>
class ObjectPool {
 public:
  struct GiveBack {
    void operator()(T* item) const { Release(item); }
  };
  // Gives the object back when it goes; keep it as a field to hold the object for longer.
  using Handle = std::unique_ptr<T, GiveBack>;

  // The one that came back last.
  static Handle Get() {
    std::vector<std::unique_ptr<T>>& items = Items();
    if (items.empty()) return Handle(new T());
    Handle taken(items.back().release());
    items.pop_back();
    return taken;
  }

 private:
  static void Release(T* item) {
    if constexpr (requires { item->clear(); }) {
      item->clear();
    } else if constexpr (requires { item->Clear(); }) {
      item->Clear();
    }
    Items().emplace_back(item);
  }
  // Never destroyed: static objects use pools in their destructors.
  static std::vector<std::unique_ptr<T>>& Items() {
    static auto& items = *new std::vector<std::unique_ptr<T>>();
    return items;
  }
};

template <class T>
using PooledCollectionHandle = typename ObjectPool<T>::Handle;

template <class T>
using StackPool = ObjectPool<std::vector<T>>;

using StringBuilderPool = ObjectPool<std::string>;

template <class T>
class HashSetPool : public ObjectPool<engine::OrderedSet<T>> {
 public:
  using Pool = ObjectPool<engine::OrderedSet<T>>;
  using Pool::Get;

  // A set of these.
  static typename Pool::Handle Get(std::span<const T> collection) {
    typename Pool::Handle set = Get();
    for (const T& element : collection) set->Add(element);
    return set;
  }
};

}  // namespace core
