/*
 * Walks nested containers with a loop instead of recursion: the enumerator holds its position in
 * one container and a stack of positions in those above. The helpers of ItemsEnumerable each start
 * a new walk.
 */
#include "items/model/ItemsEnumerable.h"

#include "items/model/IItemsContainer.h"

namespace items {

// Next() increments the index before reading, so -1 leads to the item at index 0.
ItemsEnumerator::ItemsEnumerator(const IItemsContainer* container, bool recursively)
    : _position{container, -1}, _recursively(recursively) {}

bool ItemsEnumerator::Next() {
  while (true) {
    // Enters the item returned last: with B inside A, and C after A, the order is A, B, C.
    const IItemsContainer* inside = _recursively && _current ? _current->Container() : nullptr;
    if (inside && inside->ItemsCount() > 0) {
      if (!_parentCache) _parentCache = core::StackPool<EnumerationPosition>::Get();
      _parentCache->push_back(_position);
      _position = {inside, -1};
    }
    // Cleared so that another pass of the loop doesn't enter the same item again.
    _current = nullptr;
    if (_position.container && ++_position.index < _position.container->ItemsCount()) {
      _current = _position.container->GetItemAtIndex(_position.index);
      if (_current) return true;
    } else {
      if (!_parentCache || _parentCache->empty()) return false;
      _position = _parentCache->back();
      _parentCache->pop_back();
    }
  }
}

Item* ItemsEnumerable::GetFirstOrDefault() const {
  ItemsEnumerator walk = GetEnumerator();
  return walk.Next() ? walk.Current() : nullptr;
}

std::vector<Item*> ItemsEnumerable::ToList() const {
  std::vector<Item*> list;
  AppendToList(list);
  return list;
}

void ItemsEnumerable::AppendToList(std::vector<Item*>& list) const {
  for (Item& item : *this) list.push_back(&item);
}

}  // namespace items
