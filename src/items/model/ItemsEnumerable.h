#pragma once

#include <cstdint>
#include <iterator>
#include <vector>

#include "core/utils/ObjectPool.h"

namespace items {

class IItemsContainer;
class Item;

// Walks the items of a container in its order; a recursive walk returns each item before its content. Allocates no
// memory. The containers mustn't change during the walk.
class ItemsEnumerator {
 public:
  ItemsEnumerator(const IItemsContainer* container, bool recursively);
  ItemsEnumerator(ItemsEnumerator&&) = default;
  ItemsEnumerator& operator=(ItemsEnumerator&&) = default;

  // Moves to the next item; call it also for the first one. False at the end.
  bool Next();
  Item* Current() const { return _current; }

  // For range-based loops, where the enumerator starts on the first item.
  Item& operator*() const { return *_current; }
  ItemsEnumerator& operator++() {
    if (!Next()) _current = nullptr;
    return *this;
  }
  friend bool operator==(const ItemsEnumerator& e, std::default_sentinel_t) { return !e._current; }

 private:
  struct EnumerationPosition {
    const IItemsContainer* container;
    int32_t index;
  };

  EnumerationPosition _position;
  Item* _current = nullptr;
  bool _recursively;
  // The position in each container above. Allocated when the walk first enters a container.
  core::PooledCollectionHandle<std::vector<EnumerationPosition>> _parentCache;
};

// The range of a walk. IItemsContainer::GetItems makes it.
class ItemsEnumerable {
 public:
  // `container` may be null: then the range is empty.
  ItemsEnumerable(const IItemsContainer* container, bool recursively)
      : _container(container), _recursively(recursively) {}

  ItemsEnumerator GetEnumerator() const { return {_container, _recursively}; }
  ItemsEnumerator begin() const {
    ItemsEnumerator first = GetEnumerator();
    ++first;
    return first;
  }
  static std::default_sentinel_t end() { return {}; }

  bool IsEmpty() const { return !GetFirstOrDefault(); }
  Item* GetFirstOrDefault() const;
  std::vector<Item*> ToList() const;
  void AppendToList(std::vector<Item*>& list) const;

 private:
  const IItemsContainer* _container;
  bool _recursively;
};

}  // namespace items
