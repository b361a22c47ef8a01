#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"

namespace core {

// Lends objects for a short use, so that repeated work needs no allocations:
//
//   auto found = ObjectPool<std::vector<Item*>>::Get();
//   FindItems(filter, *found);
//
// There is one pool for each type. Objects are always empty when they are lent: clear() or Clear() is called when they
// are returned. Main thread only; the memory of a pool is never freed.
template <class T>
class ObjectPool {
 public:
  struct GiveBack {
    void operator()(T* item) const { Release(item); }
  };
  // Returns the object to the pool when the handle is destroyed. Store the handle in a field for a longer use.
  using Handle = std::unique_ptr<T, GiveBack>;

  // Returns the object that was returned last, or a new one.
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
  // Never destroyed, because static objects use pools in their destructors.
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

  // A set with the elements of `collection`.
  static typename Pool::Handle Get(std::span<const T> collection) {
    typename Pool::Handle set = Get();
    for (const T& element : collection) set->Add(element);
    return set;
  }
};

}  // namespace core
