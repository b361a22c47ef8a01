#pragma once

#include "engine/entity/Entity.h"

namespace engine {
class CommandBuffer;
class World;
}  // namespace engine

// Functions for entities with a parent. LinkedEntities.h links entities without placing them.
namespace net::TransformUtils {

// Puts a new entity at its parent's position. From then on it moves, ends and is copied with the parent.
void SetParentForNewEntity(engine::Entity child, engine::Entity parent, engine::CommandBuffer& commands);
void SetParentForNewEntity(engine::Entity child, engine::Entity parent, engine::World& world);
// Whether engine::PoseOf has a pose for the entity.
bool HasPlace(const engine::World& world, engine::Entity entity);

}  // namespace net::TransformUtils
