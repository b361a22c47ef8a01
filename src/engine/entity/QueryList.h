#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/entity/Query.h"

namespace engine {

// The entities that one query finds, sorted by their creation. A removed entity leaves a gap, which is filled when it
// returns, so that toggling a tag doesn't move the other entries.
class QueryList {
 public:
  QueryList(QueryTerms terms, uint32_t number) : _terms(std::move(terms)), _number(number) {}

  const QueryTerms& Terms() const { return _terms; }
  uint32_t Number() const { return _number; }
  bool Finds(std::span<const ComponentType* const> types) const;

  void Insert(uint64_t order, Entity entity);
  void Erase(uint64_t order);

  // Increases with each entity that comes or goes.
  uint64_t Changes() const { return _changes; }
  int Count() const { return static_cast<int>(_items.size() - _holes); }
  Entity First();
  void AppendTo(std::vector<Entity>& entities) const;

 private:
  struct Item {
    uint64_t order;
    Entity entity;  // null: a gap
  };

  std::vector<Item>::iterator PlaceOf(uint64_t order);
  void CloseHoles();

  QueryTerms _terms;
  uint32_t _number;
  std::vector<Item> _items;
  size_t _holes = 0;
  uint64_t _changes = 0;
};

}  // namespace engine
