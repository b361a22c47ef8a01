#pragma once

#include <cstdint>
#include <iterator>
#include <vector>

#include "core/utils/ObjectPool.h"

namespace items {

class IItemsContainer;
class Item;

// Walks the items of a container in its order; a recursive walk gives each item before what is inside it. Allocates
// nothing. The containers mustn't change meanwhile.
class ItemsEnumerator {
 public:
  ItemsEnumerator(const IItemsContainer* container, bool recursively);
  ItemsEnumerator(ItemsEnumerator&&) = default;
  ItemsEnumerator& operator=(ItemsEnumerator&&) = default;

  // The first one, too, is reached by a step. False at the end.
  bool Next();
  Item* Current() const { return _current; }

  // For range-based loops, which begin on the first item.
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
  // The containers above. Taken at the first descent.
  core::PooledCollectionHandle<std::vector<EnumerationPosition>> _parentCache;
};

// A walk to be done; IItemsContainer::GetItems makes it.
class ItemsEnumerable {
 public:
  // No container has no items.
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
