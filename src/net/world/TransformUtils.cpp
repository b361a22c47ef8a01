/*
 * Attaches new entities to a parent, either at once in a world or later through a command buffer,
 * and tells whether an entity has a place.
 */
#include "net/world/TransformUtils.h"

#include "engine/entity/LinkedEntities.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"

namespace net::TransformUtils {

namespace {

// One template serves both targets, so the two overloads can't drift apart.
template <class Target>
void SetParent(engine::Entity child, engine::Entity parent, Target& target) {
  target.Add(child, engine::Parent{parent});
  target.Add(child, engine::Position());
  target.Add(child, engine::Rotation());
  target.Add(child, engine::WorldMatrix());
  // AddLinked takes the parent before the child, the reverse of this function's own order.
  engine::AddLinked(target, parent, child);
}

}  // namespace

void SetParentForNewEntity(engine::Entity child, engine::Entity parent, engine::CommandBuffer& commands) {
  SetParent(child, parent, commands);
}

void SetParentForNewEntity(engine::Entity child, engine::Entity parent, engine::World& world) {
  SetParent(child, parent, world);
}

bool HasPlace(const engine::World& world, engine::Entity entity) {
  // Either component is enough: an entity with only a WorldMatrix has a place.
  return world.Has<engine::Position>(entity) || world.Has<engine::WorldMatrix>(entity);
}

}  // namespace net::TransformUtils
