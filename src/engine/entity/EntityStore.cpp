/*
 * Keeps a record for each entity index and a pool for each component type in use. A record points
 * to the set of types its entity has; each change of that set goes through Follow, which also
 * updates the query lists. An entity is Reserved, then Alive from Begin on; Destroy leaves it
 * Lingering while cleanup components remain, and Release frees the index with a new version.
 * Destructors of removed components run after this bookkeeping, because they may call the store
 * again.
 */
#include "engine/entity/EntityStore.h"

#include <algorithm>

#include "engine/entity/ComponentSets.h"

namespace engine {

namespace {

ComponentPool emptyPool;

}  // namespace

EntityStore::EntityStore()
    : _records(1),
      _pools(std::make_unique<ComponentPool*[]>(ComponentType::kMostTypes)),
      _sets(std::make_unique<ComponentSets>()) {
  // Lets Find call a pool without a null check. Place 0 keeps the empty pool, because PoolOf uses
  // Number(), which starts at 1.
  std::fill_n(_pools.get(), ComponentType::kMostTypes, &emptyPool);
}

EntityStore::~EntityStore() {
  Clear();
}

void EntityStore::Clear() {
  for (const Entity entity : All()) Destroy(entity);
  // Takes a new list, for entities that still have cleanup components. Removing the last one
  // releases the entity, so IsThere ends the loop.
  for (const Entity entity : All())
    while (IsThere(entity)) Remove(entity, *TypesOf(entity).front());
}

Entity EntityStore::Reserve() {
  if (_free.empty()) {
    // In a new store the first index is 1, so the entity is {1, 1}; after its release the index
    // returns as {1, 2}.
    _free.push_back(static_cast<uint32_t>(_records.size()));
    _records.push_back({.version = 1});
  }
  const uint32_t index = _free.back();
  _free.pop_back();
  _records[index].state = State::Reserved;
  return {index, _records[index].version};
}

void EntityStore::Begin(Entity entity) {
  Record& record = _records[entity.index];
  record.state = State::Alive;
  record.order = _nextOrder++;
  record.set = &_sets->Empty();
  for (QueryList* query : record.set->Queries()) query->Insert(record.order, entity);
}

void EntityStore::Free(Entity entity) {
  if (_records[entity.index].version == entity.version && _records[entity.index].state == State::Reserved)
    Release(entity.index);
}

void EntityStore::Release(uint32_t index) {
  Record& record = _records[index];
  if (record.set)
    for (QueryList* query : record.set->Queries()) query->Erase(record.order);
  // Ends old handles. 4294967295 + 1 wraps to 0, which would mean no entity, so the version goes
  // on at 1.
  record.version = std::max(record.version + 1, 1u);
  record.state = State::Free;
  record.set = nullptr;
  _free.push_back(index);
}

bool EntityStore::Exists(Entity entity) const {
  return entity.index < _records.size() && _records[entity.index].version == entity.version &&
         _records[entity.index].state == State::Alive;
}

bool EntityStore::IsThere(Entity entity) const {
  return entity.index < _records.size() && _records[entity.index].version == entity.version &&
         _records[entity.index].set;
}

void EntityStore::Follow(Entity entity, const ComponentSetChange& change) {
  Record& record = _records[entity.index];
  record.set = change.to;
  for (QueryList* query : change.left) query->Erase(record.order);
  for (QueryList* query : change.entered) query->Insert(record.order, entity);
  ++_changes;
}

void EntityStore::Destroy(Entity entity) {
  if (!Exists(entity)) return;
  const size_t start = _ended.size();
  ComponentSet& set = *_records[entity.index].set;
  for (const ComponentType* type : set.Types())
    if (!type->isCleanup) _ended.emplace_back(&PoolOf(*type), PoolOf(*type).Drop(entity));
  Follow(entity, _sets->KeepCleanup(set));
  _records[entity.index].state = State::Lingering;
  if (_records[entity.index].set->Types().empty()) Release(entity.index);

  // Destroys the components last, when the store is in order again: their destructors may use it.
  for (size_t i = start, end = _ended.size(); i < end; ++i) {
    // A copy, because a destructor that destroys another entity can make _ended grow and move.
    // That inner call uses the places from `end` on and cuts them off again.
    const auto [pool, place] = _ended[i];
    pool->Type().Destroy(place);
    pool->Recycle(place);
  }
  _ended.resize(start);
}

void* EntityStore::Add(Entity entity, const ComponentType& type, void* value) {
  // A lingering entity can still get a new value for a cleanup component it has, but no further
  // types.
  void* place = Find(entity, type);
  if (place) {
    type.Destroy(place);
  } else {
    if (!Exists(entity)) return nullptr;
    place = PoolOf(type).Take(entity);
    Follow(entity, _sets->Add(*_records[entity.index].set, type));
  }
  type.Move(place, value);
  return place;
}

void EntityStore::Append(Entity entity, const ComponentType& listType, void* element) {
  void* list = Find(entity, listType);
  if (!list) {
    // The buffer fits each list type, as MakeComponentType asserts. The list in it needs its
    // destructor even after Add has moved it out or refused it.
    alignas(DynamicListBase) std::byte empty[sizeof(DynamicListBase)];
    listType.functions.makeList(empty);
    list = Add(entity, listType, empty);
    listType.Destroy(empty);
  }
  if (list) listType.functions.append(list, element);
}

// Checks nothing: `to` must exist without this component, and `from` must have it.
void EntityStore::Copy(Entity to, Entity from, const ComponentType& type) {
  void* place = PoolOf(type).Take(to);
  type.Copy(place, Find(from, type));
  Follow(to, _sets->Add(*_records[to.index].set, type));
}

void EntityStore::Remove(Entity entity, const ComponentType& type) {
  if (!Find(entity, type)) return;
  ComponentPool& pool = PoolOf(type);
  void* place = pool.Drop(entity);
  const Record& record = _records[entity.index];
  Follow(entity, _sets->Remove(*record.set, type));
  // An alive entity stays without components, but a lingering one ends with its last.
  if (record.state == State::Lingering && record.set->Types().empty()) Release(entity.index);
  type.Destroy(place);
  pool.Recycle(place);
}

std::span<const ComponentType* const> EntityStore::TypesOf(Entity entity) const {
  if (!IsThere(entity)) return {};
  return _records[entity.index].set->Types();
}

ComponentPool& EntityStore::PoolOf(const ComponentType& type) {
  ComponentPool*& pool = _pools[type.Number()];
  if (pool == &emptyPool) pool = _ownPools.emplace_back(std::make_unique<ComponentPool>(&type)).get();
  return *pool;
}

QueryList& EntityStore::Query(QueryTerms terms) {
  if (QueryList* known = _sets->Find(terms)) return *known;
  QueryList& query = _sets->Make(std::move(terms));
  // All() is sorted by creation, so each Insert here only appends.
  for (const Entity entity : All())
    if (Matches(entity, query)) query.Insert(_records[entity.index].order, entity);
  return query;
}

bool EntityStore::Matches(Entity entity, const QueryList& query) const {
  return IsThere(entity) && _records[entity.index].set->IsFoundBy(query);
}

std::vector<Entity> EntityStore::All() const {
  std::vector<Entity> entities;
  for (uint32_t index = 0; index < _records.size(); ++index)
    if (_records[index].set) entities.push_back({index, _records[index].version});
  std::sort(entities.begin(), entities.end(),
            [&](Entity a, Entity b) { return _records[a.index].order < _records[b.index].order; });
  return entities;
}

}  // namespace engine
