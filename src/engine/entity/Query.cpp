/*
 * Turns a builder's terms into a list that the entity store shares between equal queries, and
 * reads it through handles that may hold no list. Each doesn't walk the list itself, which steps
 * may change, but a snapshot of it in _walks, a stack in the world that nested calls share.
 */
#include "engine/entity/Query.h"

#include <exception>

#include "engine/entity/QueryList.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("EntityQuery");

std::string NamesOf(const std::vector<const ComponentType*>& types) {
  std::string names;
  for (const ComponentType* type : types) names += (names.empty() ? "" : ", ") + type->Name();
  return names;
}

}  // namespace

QueryBuilder::operator EntityQuery() const {
  QueryTerms terms = _terms;
  auto leaveOut = [&](const ComponentType& tag, bool isWanted) {
    // A tag that is already in a term, even in `none`, isn't added: All<Disabled>() finds disabled
    // entities without WithDisabled().
    for (const auto* list : {&terms.all, &terms.any, &terms.none})
      isWanted |= std::find(list->begin(), list->end(), &tag) != list->end();
    if (!isWanted) terms.none.push_back(&tag);
  };
  leaveOut(componentType<Disabled>, _withDisabled);
  leaveOut(componentType<IsTemplate>, _withTemplates);
  return EntityQuery(_world, _world.Entities().Query(std::move(terms)));
}

int EntityQuery::Count() const {
  return _list ? _list->Count() : 0;
}

bool EntityQuery::Contains(Entity entity) const {
  return _list && _world->Entities().Matches(entity, *_list);
}

Entity EntityQuery::First() const {
  return _list ? _list->First() : Entity();
}

Entity EntityQuery::Only() const {
  if (Count() <= 1) return First();
  kLog.Error("There should be only one entity with {Components} (World={World};Count={Count})",
             NamesOf(_list->Terms().all), _world->Name(), Count());
  return {};
}

std::vector<Entity> EntityQuery::ToList() const {
  std::vector<Entity> entities;
  if (_list) _list->AppendTo(entities);
  return entities;
}

void Each(const EntityQuery& query, FunctionRef<void(Entity)> step) {
  if (query.IsEmpty()) return;
  World& world = *query._world;
  QueryList& list = *query._list;
  const EntityStore& entities = world.Entities();
  std::vector<Entity>& walks = world._walks;
  const size_t start = walks.size();
  list.AppendTo(walks);
  const size_t end = walks.size();
  const uint64_t changes = entities.Changes();
  for (size_t i = start; i < end; ++i) {
    // Copied, since a nested Each can make _walks grow and move. With 3 entities from place 0, the
    // nested call starts at 3 and cuts the stack back to 3.
    const Entity entity = walks[i];
    // Until something changes, the snapshot needs no check; after the first change, each later
    // entity is checked against the query.
    if (entities.Changes() != changes && !entities.Matches(entity, list)) continue;
    try {
      step(entity);
    } catch (...) {
      world.LogStepFailure(entity, std::current_exception());
    }
  }
  walks.resize(start);
}

}  // namespace engine
