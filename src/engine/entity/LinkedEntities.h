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

// On an owner: the entities that end with it and are copied with it. Dead ones are passed over. Where a whole tree is
// listed, the owner itself comes first.
using LinkedEntities = DynamicList<LinkedEntity>;

// Makes the owner's list when it has none.
void AddLinked(World& world, Entity owner, Entity member);
void AddLinked(CommandBuffer& commands, Entity owner, Entity member);
// Its first occurrence.
void RemoveLinked(World& world, Entity owner, Entity member);

}  // namespace engine
