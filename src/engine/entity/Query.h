#pragma once

#include <vector>

#include "engine/base/FunctionRef.h"
#include "engine/entity/ComponentType.h"
#include "engine/entity/Entity.h"

namespace engine {

class QueryList;
class World;

// The entities of a world with certain components, in the order of their creation. The query is a small handle, valid
// as long as the world; the world updates the list. A default query finds nothing.
class EntityQuery {
 public:
  EntityQuery() = default;
  EntityQuery(World& world, QueryList& list) : _world(&world), _list(&list) {}

  bool IsValid() const { return _list != nullptr; }  // false for a default query
  bool IsEmpty() const { return Count() == 0; }
  int Count() const;
  bool Contains(Entity entity) const;
  // The null entity when the query finds nothing.
  Entity First() const;
  // For a single expected entity: null when there is none; null, with an error in the log, when there are several.
  Entity Only() const;
  std::vector<Entity> ToList() const;

  friend void Each(const EntityQuery& query, FunctionRef<void(Entity)> step);

 private:
  World* _world = nullptr;
  QueryList* _list = nullptr;
};

// Calls `step` for the entities that the query finds now. Each entity is checked again before its step: destroyed and
// changed ones are skipped, and new ones aren't visited. The step may change anything, and call Each itself. An
// exception only ends the step of that entity; it is logged, at most once in 10 s for each system.
void Each(const EntityQuery& query, FunctionRef<void(Entity)> step);

struct QueryTerms {
  std::vector<const ComponentType*> all, any, none;
};

// Builds a query. Disabled entities and templates are excluded, unless a function includes them or a term is Disabled
// or IsTemplate.
//
//   EntityQuery doors = world.NewQuery().All<Door, Position>().None<DoorLocked>();
class QueryBuilder {
 public:
  explicit QueryBuilder(World& world) : _world(world) {}

  template <class... T>
  QueryBuilder& All() {
    (_terms.all.push_back(&componentType<T>), ...);
    return *this;
  }
  template <class... T>
  QueryBuilder& Any() {
    (_terms.any.push_back(&componentType<T>), ...);
    return *this;
  }
  template <class... T>
  QueryBuilder& None() {
    (_terms.none.push_back(&componentType<T>), ...);
    return *this;
  }
  QueryBuilder& WithDisabled() {
    _withDisabled = true;
    return *this;
  }
  QueryBuilder& WithTemplates() {
    _withTemplates = true;
    return *this;
  }

  operator EntityQuery() const;

 private:
  friend class World;

  World& _world;
  QueryTerms _terms;
  bool _withDisabled = false;
  bool _withTemplates = false;
};

}  // namespace engine
