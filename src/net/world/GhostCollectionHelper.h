#pragma once

#include <cstdint>

#include "engine/entity/ComponentType.h"
#include "engine/types/TypeInfo.h"

namespace engine {
class World;
}

namespace net {

// The templates of a world's replicas, as the designers listed them: a list on one entity, the ghost collection.
struct GhostSpawnerBuffer {
  ENGINE_RECORD(GhostSpawnerBuffer)
  engine::Entity Value;
};

// By which items name the template of their object in the world.
struct NetworkPrototype {
  ENGINE_RECORD(NetworkPrototype)
  int32_t Id = 0;
};

// Find a template in a ghost collection: the first that fits; null, and an error in the log, when there is none. Keep
// what they give.
namespace GhostCollectionHelper {

engine::Entity GetPrototype(engine::World& world, engine::Entity ghostCollection,
                            const engine::ComponentType& component);
template <class T>
engine::Entity GetPrototype(engine::World& world, engine::Entity ghostCollection) {
  return GetPrototype(world, ghostCollection, engine::componentType<T>);
}
engine::Entity GetPrototypeByNetworkPrototypeId(engine::World& world, engine::Entity ghostCollection,
                                                int32_t networkPrototypeId);

}  // namespace GhostCollectionHelper
}  // namespace net
