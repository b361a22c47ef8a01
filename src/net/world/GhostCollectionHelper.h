#pragma once

#include <cstdint>

#include "engine/entity/ComponentType.h"
#include "engine/types/TypeInfo.h"

namespace engine {
class World;
}

namespace net {

// A template of a replicated object. The ghost collection, an entity of the world, has a list of all templates.
struct GhostSpawnerBuffer {
  ENGINE_RECORD(GhostSpawnerBuffer)
  engine::Entity Value;
};

// The id by which items refer to the template of their object in the world.
struct NetworkPrototype {
  ENGINE_RECORD(NetworkPrototype)
  int32_t Id = 0;
};

// These functions find the first matching template in a ghost collection; null, with an error in the log, when there is
// none. Store their results.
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
