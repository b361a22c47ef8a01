#pragma once

#include <vector>

#include "engine/base/FunctionRef.h"
#include "engine/entity/ComponentType.h"
#include "engine/entity/Entity.h"

namespace engine {

class QueryList;
class World;

// The entities of a world that have certain components, in the order of their creation. A small handle, valid as long
// as the world; the world keeps the list up to date. One without a world finds nothing.
class EntityQuery {
 public:
  EntityQuery() = default;
  EntityQuery(World& world, QueryList& list) : _world(&world), _list(&list) {}

  bool IsValid() const { return _list != nullptr; }  // was made by a world
  bool IsEmpty() const { return Count() == 0; }
  int Count() const;
  bool Contains(Entity entity) const;
  // The null entity when there is none.
  Entity First() const;
  // For what there should be one of: null for none; null and an Error in the log for several.
  Entity Only() const;
  std::vector<Entity> ToList() const;

  friend void Each(const EntityQuery& query, FunctionRef<void(Entity)> step);

 private:
  World* _world = nullptr;
  QueryList* _list = nullptr;
};

// Calls the step for the entities that the query finds now. Each is tested again before its step: destroyed and changed
// ones are left out, new ones wait for the next walk. The step may change anything and walk again. An exception ends
// only that entity's step; it is logged, at most once in 10 s for each system.
void Each(const EntityQuery& query, FunctionRef<void(Entity)> step);

struct QueryTerms {
  std::vector<const ComponentType*> all, any, none;
};

// Puts a query together. Disabled entities and templates are left out unless they are asked for or a term names
// Disabled or IsTemplate.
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
