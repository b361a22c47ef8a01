#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "engine/entity/ComponentPool.h"
#include "engine/entity/ComponentType.h"
#include "engine/entity/Entity.h"

namespace engine {

class ComponentSet;
class ComponentSets;
class QueryList;
struct ComponentSetChange;
struct QueryTerms;

// The entities and components of a world without their types: World.h is the typed face of it, and says what each
// operation does. Components stay in place until they are removed.
class EntityStore {
 public:
  EntityStore();
  EntityStore(const EntityStore&) = delete;
  EntityStore& operator=(const EntityStore&) = delete;
  ~EntityStore();

  Entity Create() {
    const Entity entity = Reserve();
    Begin(entity);
    return entity;
  }
  // The entity exists from Begin on; until then nothing but Free ends the reservation.
  Entity Reserve();
  void Begin(Entity entity);
  void Free(Entity entity);
  bool Exists(Entity entity) const;
  // Whether anything is left of it: it exists, or cleanup components do.
  bool IsThere(Entity entity) const;

  // One entity, without those linked to it.
  void Destroy(Entity entity);
  // All entities, cleanup components as well.
  void Clear();

  void* Find(Entity entity, const ComponentType& type) const { return _pools[type.NumberIfUsed()]->Find(entity); }
  // Takes the value out of `value`, which the caller destroys. Null: the entity accepts no such component.
  void* Add(Entity entity, const ComponentType& type, void* value);
  // To the list of that type, which is made when there is none.
  void Append(Entity entity, const ComponentType& listType, void* element);
  void Copy(Entity to, Entity from, const ComponentType& type);
  void Remove(Entity entity, const ComponentType& type);
  // In no order that means anything. Valid as long as the store.
  std::span<const ComponentType* const> TypesOf(Entity entity) const;

  // The same terms give the same list; lists last as long as the store.
  QueryList& Query(QueryTerms terms);
  bool Matches(Entity entity, const QueryList& query) const;

  // Rises with each change that can make a query's list another one.
  uint64_t Changes() const { return _changes; }
  // Every entity that exists or lingers, in order of creation.
  std::vector<Entity> All() const;

 private:
  enum class State : uint8_t { Free, Reserved, Alive, Lingering };
  struct Record {
    uint32_t version = 0;
    State state = State::Free;
    ComponentSet* set = nullptr;
    uint64_t order = 0;  // a running number, since indices are used again
  };

  ComponentPool& PoolOf(const ComponentType& type);
  void Follow(Entity entity, const ComponentSetChange& change);
  void Release(uint32_t index);

  std::vector<Record> _records;  // the first stands for the null entity
  std::vector<uint32_t> _free;
  std::unique_ptr<ComponentPool*[]> _pools;  // by number of the type; those without components are all the same one
  std::vector<std::unique_ptr<ComponentPool>> _ownPools;
  std::unique_ptr<ComponentSets> _sets;
  std::vector<std::pair<ComponentPool*, void*>> _ended;  // components that are about to be destroyed
  uint64_t _nextOrder = 1;
  uint64_t _changes = 0;
};

}  // namespace engine
