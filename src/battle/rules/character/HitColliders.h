#pragma once

#include "battle/rules/damage/BodyPartLink.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "engine/entity/Entity.h"
#include "engine/physics/CollisionFilter.h"

namespace engine {
class Collider;
class SceneObject;
class World;
}  // namespace engine

// The hit boxes of characters. Each part of the body has colliders of its own, which are removed with the character.
namespace battle {

// Seen by rays, and by the zones of players in which things can be used and are outlined.
constexpr engine::CollisionFilter kHitBoxes{
    .belongsTo = CollisionCategory::kHitBoxes,
    .collidesWith = CollisionCategory::kQueries | CollisionCategory::kHighlightQueries};

// Adds a hit box. It stands where the character does, until something moves it.
engine::Entity AddHitCollider(engine::World& world, engine::Entity character, const engine::Collider& collider);
// Adds a hit box for each collider of the figure; the figure moves them.
void AddHitColliders(engine::World& world, engine::Entity character, const engine::SceneObject& figure,
                     const engine::CollisionFilter& filter = kHitBoxes);

}  // namespace battle
