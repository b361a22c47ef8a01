#pragma once

#include "engine/entity/CommandBuffer.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/Entity.h"

namespace engine {

class World;

struct LinkedEntity {
  ENGINE_RECORD(LinkedEntity)
  Entity value;

  friend bool operator==(const LinkedEntity&, const LinkedEntity&) = default;
};

// A component of an owner: the entities that are destroyed and copied together with the owner. Destroyed ones are
// skipped. In a list for a whole tree, the owner itself is the first entry.
using LinkedEntities = DynamicList<LinkedEntity>;

// Adds an entity to the owner's list, which is made if necessary.
void AddLinked(World& world, Entity owner, Entity member);
void AddLinked(CommandBuffer& commands, Entity owner, Entity member);
// Removes the first entry with that entity.
void RemoveLinked(World& world, Entity owner, Entity member);

}  // namespace engine
