/*
 * Adds and removes entries in an owner's list of linked entities, directly in the world or through
 * a command buffer.
 */
#include "engine/entity/LinkedEntities.h"

#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void LinkedEntity::Describe(TypeBuilder<LinkedEntity>& t) {
  t.Field("value", &LinkedEntity::value);
}

void AddLinked(World& world, Entity owner, Entity member) {
  auto* members = world.Get<LinkedEntities>(owner);
  if (!members) members = world.Add<LinkedEntities>(owner);
  if (members) members->Add({member});
}

void AddLinked(CommandBuffer& commands, Entity owner, Entity member) {
  commands.Append(owner, LinkedEntity{member});
}

void RemoveLinked(World& world, Entity owner, Entity member) {
  auto* members = world.Get<LinkedEntities>(owner);
  // An owner without a list counts as not found, as -1 from IndexOf does, so nothing is removed.
  const int index = members ? members->IndexOf({member}) : -1;
  if (index >= 0) members->RemoveAt(index);
}

}  // namespace engine
