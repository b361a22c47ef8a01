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

// Stores the entities and components of a world, independent of the component types. World.h has the typed interface,
// with comments on the functions. Components stay in place until they are removed.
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
  // Reserves an entity, which exists from Begin on. Until then, only Free ends the reservation.
  Entity Reserve();
  void Begin(Entity entity);
  void Free(Entity entity);
  bool Exists(Entity entity) const;
  // Whether the entity exists, or still has cleanup components.
  bool IsThere(Entity entity) const;

  // Destroys one entity, without its linked entities.
  void Destroy(Entity entity);
  // Removes all entities, including their cleanup components.
  void Clear();

  void* Find(Entity entity, const ComponentType& type) const { return _pools[type.NumberIfUsed()]->Find(entity); }
  // Moves the component out of `value`, which the caller has to destroy. Null when the entity can't have the component.
  void* Add(Entity entity, const ComponentType& type, void* value);
  // Appends to the entity's list of that type, which is made if necessary.
  void Append(Entity entity, const ComponentType& listType, void* element);
  void Copy(Entity to, Entity from, const ComponentType& type);
  void Remove(Entity entity, const ComponentType& type);
  // The order has no meaning. The types stay valid as long as the store.
  std::span<const ComponentType* const> TypesOf(Entity entity) const;

  // Equal terms return the same list. The list stays valid as long as the store.
  QueryList& Query(QueryTerms terms);
  bool Matches(Entity entity, const QueryList& query) const;

  // Increases with each change that may affect the result of a query.
  uint64_t Changes() const { return _changes; }
  // All entities that exist or have cleanup components, in the order of creation.
  std::vector<Entity> All() const;

 private:
  enum class State : uint8_t { Free, Reserved, Alive, Lingering };
  struct Record {
    uint32_t version = 0;
    State state = State::Free;
    ComponentSet* set = nullptr;
    uint64_t order = 0;  // increases with each new entity, because indices are reused
  };

  ComponentPool& PoolOf(const ComponentType& type);
  void Follow(Entity entity, const ComponentSetChange& change);
  void Release(uint32_t index);

  std::vector<Record> _records;  // the first one is for the null entity
  std::vector<uint32_t> _free;
  std::unique_ptr<ComponentPool*[]> _pools;  // by type number; all types without components have the same empty pool
  std::vector<std::unique_ptr<ComponentPool>> _ownPools;
  std::unique_ptr<ComponentSets> _sets;
  std::vector<std::pair<ComponentPool*, void*>> _ended;  // components that will be destroyed next
  uint64_t _nextOrder = 1;
  uint64_t _changes = 0;
};

}  // namespace engine
