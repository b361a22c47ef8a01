/*
 * Keeps one ComponentSet per combination of types and remembers the way from one set to another.
 * When an entity gains or loses a component, the stored change tells which set comes next and
 * which query lists are affected, without testing the queries again. Sets and queries are each
 * tested against each other once, whichever of them is made later.
 */
#include "engine/entity/ComponentSets.h"

#include <algorithm>

namespace engine {

namespace {

bool IsEarlier(const ComponentType* a, const ComponentType* b) {
  return a->Number() < b->Number();
}

bool IsSame(const std::vector<const ComponentType*>& a, const std::vector<const ComponentType*>& b) {
  return std::is_permutation(a.begin(), a.end(), b.begin(), b.end());
}

}  // namespace

template <class F>
const ComponentSetChange& ComponentSets::Follow(ComponentSet& from, uint32_t key, F change) {
  ComponentSetChange& known = from._changes[key];
  // Queries are only ever added, so an equal count means that both lists are still current. After
  // a new query, `to` stays and only the lists are calculated again.
  if (known.to && known.queryCount == _queries.size()) return known;
  if (!known.to) {
    std::vector<const ComponentType*> types = from._types;
    change(types);
    known.to = &Get(std::move(types));
  }
  known.left.clear();
  known.entered.clear();
  for (QueryList* query : from._queries)
    if (!known.to->IsFoundBy(*query)) known.left.push_back(query);
  for (QueryList* query : known.to->_queries)
    if (!from.IsFoundBy(*query)) known.entered.push_back(query);
  known.queryCount = _queries.size();
  return known;
}

const ComponentSetChange& ComponentSets::Add(ComponentSet& from, const ComponentType& type) {
  // Adding and removing need different keys: type number 3 gives 7 here and 6 in Remove. `type`
  // must not be in the set yet, or it would be listed twice.
  return Follow(from, type.Number() * 2 + 1, [&](auto& types) {
    // Inserting in sorted order makes the same types end up in the same set, in whatever order
    // they were added.
    types.insert(std::lower_bound(types.begin(), types.end(), &type, IsEarlier), &type);
  });
}

const ComponentSetChange& ComponentSets::Remove(ComponentSet& from, const ComponentType& type) {
  // Removing a type that isn't there leads back to the same set, with both lists empty.
  return Follow(from, type.Number() * 2, [&](auto& types) { std::erase(types, &type); });
}

const ComponentSetChange& ComponentSets::KeepCleanup(ComponentSet& from) {
  return Follow(from, 0,
                [](auto& types) { std::erase_if(types, [](const ComponentType* type) { return !type->isCleanup; }); });
}

ComponentSet& ComponentSets::Get(std::vector<const ComponentType*> types) {
  // The key is a copy, so `types` can still be moved into the new set below.
  std::unique_ptr<ComponentSet>& set = _sets[types];
  if (!set) {
    set = std::make_unique<ComponentSet>();
    set->_types = std::move(types);
    for (const auto& query : _queries) Note(*set, *query);
  }
  return *set;
}

// Has to run once per set and query, in the order of the query numbers, because IsFoundBy uses the
// number as the position in _isFound.
void ComponentSets::Note(ComponentSet& set, QueryList& query) {
  const bool isFound = query.Finds(set._types);
  set._isFound.push_back(isFound);
  if (isFound) set._queries.push_back(&query);
}

QueryList* ComponentSets::Find(const QueryTerms& terms) const {
  for (const auto& query : _queries) {
    const QueryTerms& known = query->Terms();
    if (IsSame(known.all, terms.all) && IsSame(known.any, terms.any) && IsSame(known.none, terms.none))
      return query.get();
  }
  return nullptr;
}

QueryList& ComponentSets::Make(QueryTerms terms) {
  // The number is the position in _queries, taken before the list grows.
  _queries.push_back(std::make_unique<QueryList>(std::move(terms), static_cast<uint32_t>(_queries.size())));
  for (const auto& [types, set] : _sets) Note(*set, *_queries.back());
  return *_queries.back();
}

}  // namespace engine
