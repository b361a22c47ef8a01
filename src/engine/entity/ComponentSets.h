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

// A change from one component set to another, with the query lists that the entity leaves and enters.
struct ComponentSetChange {
  ComponentSet* to = nullptr;
  std::vector<QueryList*> left, entered;
  size_t queryCount = 0;  // the number of the world's queries when `left` and `entered` were calculated
};

// The component types of an entity, and the queries that match them.
class ComponentSet {
 public:
  const std::vector<const ComponentType*>& Types() const { return _types; }
  const std::vector<QueryList*>& Queries() const { return _queries; }
  bool IsFoundBy(const QueryList& query) const { return _isFound[query.Number()]; }

 private:
  friend class ComponentSets;

  std::vector<const ComponentType*> _types;  // sorted by number
  std::vector<QueryList*> _queries;
  std::vector<bool> _isFound;  // by the number of the query
  std::unordered_map<uint32_t, ComponentSetChange> _changes;
};

// All component sets and queries of a world. Each change between two sets is calculated once and stored.
class ComponentSets {
 public:
  ComponentSets() : _empty(&Get({})) {}

  ComponentSet& Empty() { return *_empty; }
  const ComponentSetChange& Add(ComponentSet& from, const ComponentType& type);
  const ComponentSetChange& Remove(ComponentSet& from, const ComponentType& type);
  const ComponentSetChange& KeepCleanup(ComponentSet& from);

  // Null when no query has exactly these terms, in any order.
  QueryList* Find(const QueryTerms& terms) const;
  // Makes an empty list; the caller has to add the existing entities.
  QueryList& Make(QueryTerms terms);

 private:
  template <class F>
  const ComponentSetChange& Follow(ComponentSet& from, uint32_t key, F change);
  ComponentSet& Get(std::vector<const ComponentType*> types);
  static void Note(ComponentSet& set, QueryList& query);

  std::map<std::vector<const ComponentType*>, std::unique_ptr<ComponentSet>> _sets;  // the order has no effect
  std::vector<std::unique_ptr<QueryList>> _queries;
  ComponentSet* _empty;
};

}  // namespace engine
