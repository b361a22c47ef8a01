/*
 * Gives a character its hit boxes as child entities with kinematic bodies. AddHitCollider makes
 * one such entity and links it to its owner; AddHitColliders calls it for each collider found in
 * the figure, then ties the entity to the collider's transform and adds what is known of the body
 * part and the surface.
 */
#include "battle/rules/character/HitColliders.h"

#include "battle/rules/world/HitColliderQuery.h"
#include "battle/rules/world/PhysicsBodyFactory.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "engine/bridge/SceneColliders.h"
#include "engine/bridge/TransformCopy.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/TransformUtils.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("CharacterSpawnHandlerSystem");

}

void BodyPartLinkManaged::Describe(engine::TypeBuilder<BodyPartLinkManaged>& t) {
  t.Base<engine::Component>();
  t.Field("_id", &BodyPartLinkManaged::_id);
  t.Field("_hitBoxType", &BodyPartLinkManaged::_hitBoxType);
}

Entity AddHitCollider(engine::World& world, Entity character, const engine::Collider& collider) {
  const Entity entity = world.Create();
  net::TransformUtils::SetParentForNewEntity(entity, character, world);
  // Leads from a collider that was hit back to the character.
  world.Add(entity, HitColliderOwner{character});
  PhysicsBodyFactory::CreateKinematicBody(entity, world, collider);  // shots need it in the physics history
  return entity;
}

void AddHitColliders(engine::World& world, Entity character, const engine::SceneObject& figure,
                     const engine::CollisionFilter& filter) {
  for (const auto* shape : figure.FindAllBelow<engine::SceneCollider>()) {
    const Entity entity = AddHitCollider(world, character, shape->ConvertCollider(filter));
    // With CopyFromObject, this makes the hit box follow the animated figure instead of staying at
    // the character's place.
    world.Add(entity, engine::Ref<engine::Transform>(&shape->GetTransform()));
    world.Add(entity, engine::CopyFromObject());
    if (const auto* part = shape->Find<BodyPartLinkManaged>()) {
      world.Add(entity, BodyPartLink{part->Id(), part->HitBoxType()});
    } else {
      // The hit box is kept without a BodyPartLink, so code that handles hits can't count on that
      // component.
      kLog.Error("Can't find body part link for collider: {Name}", shape->Object().Name());
    }
    if (const auto* surface = shape->Find<SurfaceMaterialAuthoring>()) world.Add(entity, surface->Material());
  }
}

}  // namespace battle
