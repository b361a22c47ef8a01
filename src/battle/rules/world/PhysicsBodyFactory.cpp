/*
 * Puts together the components that make an entity a physics body, and takes the same set off
 * again. The kind of Changes decides when this happens, since both World and CommandBuffer offer
 * the same Add and Remove.
 */
#include "battle/rules/world/PhysicsBodyFactory.h"

#include "engine/entity/CommandBuffer.h"
#include "engine/entity/World.h"
#include "engine/physics/Bodies.h"

namespace battle::PhysicsBodyFactory {

using engine::Collider;
using engine::CommandBuffer;
using engine::Entity;
using engine::World;

template <class Changes>
void CreateKinematicBody(Entity entity, Changes& changes, const Collider& collider) {
  changes.Add(entity, collider);
  changes.Add(entity, engine::Mass::Kinematic(collider.MassProperties()));
  // Starts at zero; the code that moves the body writes its speed here, and gravity of 0 adds
  // nothing to it.
  changes.Add(entity, engine::Velocity());
  changes.Add(entity, engine::GravityFactor{0});
  changes.Add(entity, engine::InPhysics());
}
// The templates are defined here and not in the header, so another type of Changes needs its own
// line like these, or it won't link.
template void CreateKinematicBody(Entity, World&, const Collider&);
template void CreateKinematicBody(Entity, CommandBuffer&, const Collider&);

template <class Changes>
void CreateDynamicBody(Entity entity, Changes& changes, float mass, float gravityFactor, const Collider& collider) {
  changes.Add(entity, collider);
  changes.Add(entity, engine::Mass::Dynamic(collider.MassProperties(), mass));
  changes.Add(entity, engine::GravityFactor{gravityFactor});
  changes.Add(entity, engine::InPhysics());
}
template void CreateDynamicBody(Entity, World&, float, float, const Collider&);
template void CreateDynamicBody(Entity, CommandBuffer&, float, float, const Collider&);

template <class Changes>
void RemovePhysicsWithoutColliderDispose(Entity entity, Changes& changes) {
  // Takes off just the component. The word template is needed because the type of Changes isn't
  // known yet.
  changes.template Remove<Collider>(entity);
  changes.template Remove<engine::Velocity>(entity);
  changes.template Remove<engine::Mass>(entity);
  changes.template Remove<engine::GravityFactor>(entity);
  changes.template Remove<engine::InPhysics>(entity);
}
template void RemovePhysicsWithoutColliderDispose(Entity, World&);
template void RemovePhysicsWithoutColliderDispose(Entity, CommandBuffer&);

}  // namespace battle::PhysicsBodyFactory
