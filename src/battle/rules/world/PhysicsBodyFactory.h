#pragma once

#include "engine/entity/Entity.h"

namespace engine {
class Collider;
}

// Makes entities bodies and strips them again: at once through a World, later through a CommandBuffer.
namespace battle::PhysicsBodyFactory {

// One that is placed by others, such as a hit box or the leaf of a door.
template <class Changes>
void CreateKinematicBody(engine::Entity entity, Changes& changes, const engine::Collider& collider);
// It moves as soon as it gets a Velocity.
template <class Changes>
void CreateDynamicBody(engine::Entity entity, Changes& changes, float mass, float gravityFactor,
                       const engine::Collider& collider);
// Others may go on to use its collider.
template <class Changes>
void RemovePhysicsWithoutColliderDispose(engine::Entity entity, Changes& changes);

}  // namespace battle::PhysicsBodyFactory
