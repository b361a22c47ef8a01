#pragma once

#include "engine/entity/Entity.h"

namespace engine {
class Collider;
}

// Adds physics bodies to entities, and removes them: at once through a World, later through a CommandBuffer.
namespace battle::PhysicsBodyFactory {

// A body that other code moves, such as a hit box or a door.
template <class Changes>
void CreateKinematicBody(engine::Entity entity, Changes& changes, const engine::Collider& collider);
// A body that physics moves as soon as it gets a Velocity.
template <class Changes>
void CreateDynamicBody(engine::Entity entity, Changes& changes, float mass, float gravityFactor,
                       const engine::Collider& collider);
// Keeps the collider alive, since other entities may use it.
template <class Changes>
void RemovePhysicsWithoutColliderDispose(engine::Entity entity, Changes& changes);

}  // namespace battle::PhysicsBodyFactory
