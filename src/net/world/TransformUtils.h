#pragma once

#include "engine/entity/Entity.h"

namespace engine {
class CommandBuffer;
class World;
}  // namespace engine

// LinkedEntities.h has what links entities without placing them.
namespace net::TransformUtils {

// Puts an entity that has no place yet where its parent is. From then on it ends with the parent and is copied with it.
void SetParentForNewEntity(engine::Entity child, engine::Entity parent, engine::CommandBuffer& commands);
void SetParentForNewEntity(engine::Entity child, engine::Entity parent, engine::World& world);
// Whether engine::PoseOf tells anything about it.
bool HasPlace(const engine::World& world, engine::Entity entity);

}  // namespace net::TransformUtils
