#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/entity/QueryList.h"

namespace engine {

class ComponentSet;

// From one component set to another: only these lists change.
struct ComponentSetChange {
  ComponentSet* to = nullptr;
  std::vector<QueryList*> left, entered;
  size_t queryCount = 0;  // of the world when the two were made
};

// Which components an entity has, and the queries that find such entities.
class ComponentSet {
 public:
  const std::vector<const ComponentType*>& Types() const { return _types; }
  const std::vector<QueryList*>& Queries() const { return _queries; }
  bool IsFoundBy(const QueryList& query) const { return _isFound[query.Number()]; }

 private:
  friend class ComponentSets;

  std::vector<const ComponentType*> _types;  // by number
  std::vector<QueryList*> _queries;
  std::vector<bool> _isFound;  // by number of the query
  std::unordered_map<uint32_t, ComponentSetChange> _changes;
};

// All component sets and queries of a world. Each way from set to set is worked out once and remembered.
class ComponentSets {
 public:
  ComponentSets() : _empty(&Get({})) {}

  ComponentSet& Empty() { return *_empty; }
  const ComponentSetChange& Add(ComponentSet& from, const ComponentType& type);
  const ComponentSetChange& Remove(ComponentSet& from, const ComponentType& type);
  const ComponentSetChange& KeepCleanup(ComponentSet& from);

  // Null when no query has exactly these terms. The order of the terms has no meaning.
  QueryList* Find(const QueryTerms& terms) const;
  // An empty one; the caller lists what is there already.
  QueryList& Make(QueryTerms terms);

 private:
  template <class F>
  const ComponentSetChange& Follow(ComponentSet& from, uint32_t key, F change);
  ComponentSet& Get(std::vector<const ComponentType*> types);
  static void Note(ComponentSet& set, QueryList& query);

  std::map<std::vector<const ComponentType*>, std::unique_ptr<ComponentSet>> _sets;  // order has no meaning
  std::vector<std::unique_ptr<QueryList>> _queries;
  ComponentSet* _empty;
};

}  // namespace engine
