/*
 * Keeps a query's entities sorted by order of creation, so that a binary search finds them. Erase
 * leaves a hole that keeps its order number, which saves moving the later items; Insert can fill
 * it again, and CloseHoles removes the rest.
 */
#include "engine/entity/QueryList.h"

#include <algorithm>

namespace engine {

bool QueryList::Finds(std::span<const ComponentType* const> types) const {
  auto has = [&](const ComponentType* type) { return std::find(types.begin(), types.end(), type) != types.end(); };
  return std::all_of(_terms.all.begin(), _terms.all.end(), has) &&
         (_terms.any.empty() || std::any_of(_terms.any.begin(), _terms.any.end(), has)) &&
         std::none_of(_terms.none.begin(), _terms.none.end(), has);
}

std::vector<QueryList::Item>::iterator QueryList::PlaceOf(uint64_t order) {
  return std::lower_bound(_items.begin(), _items.end(), order,
                          [](const Item& item, uint64_t wanted) { return item.order < wanted; });
}

void QueryList::Insert(uint64_t order, Entity entity) {
  ++_changes;
  if (_items.empty() || _items.back().order < order) {
    _items.push_back({order, entity});
    return;
  }
  // Not the end, as the last order is at least this one. With 1, 3 (a hole) and 5, order 4 finds
  // 5, then replaces the hole at 3.
  auto place = PlaceOf(order);
  // Fills the hole at the entity's place or just before it, if there is one.
  if (place->entity && place != _items.begin() && !std::prev(place)->entity) --place;
  if (place->entity) {
    _items.insert(place, {order, entity});
  } else {
    *place = {order, entity};
    --_holes;
  }
}

void QueryList::Erase(uint64_t order) {
  ++_changes;
  PlaceOf(order)->entity = {};
  ++_holes;
  // The last item is never a hole, so First still finds an entity after CloseHoles.
  while (!_items.empty() && !_items.back().entity) {
    _items.pop_back();
    --_holes;
  }
  // Of 40 items, 20 holes stay, but 21 are closed.
  if (_holes > 16 && _holes > _items.size() / 2) CloseHoles();
}

void QueryList::CloseHoles() {
  std::erase_if(_items, [](const Item& item) { return !item.entity; });
  _holes = 0;
}

Entity QueryList::First() {
  if (_items.empty()) return {};
  if (!_items.front().entity) CloseHoles();
  return _items.front().entity;
}

void QueryList::AppendTo(std::vector<Entity>& entities) const {
  for (const Item& item : _items)
    if (item.entity) entities.push_back(item.entity);
}

}  // namespace engine
