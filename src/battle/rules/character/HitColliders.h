#pragma once

#include "battle/rules/damage/BodyPartLink.h"
#include "engine/entity/Entity.h"
#include "engine/physics/CollisionFilter.h"

namespace engine {
class Collider;
class SceneObject;
class World;
}  // namespace engine

// Where characters can be hit. Each part of the body has colliders of its own, which end with the character.
namespace battle {

constexpr uint32_t kHitBoxCategory = 1 << 2;
constexpr engine::CollisionFilter kHitBoxes{.belongsTo = kHitBoxCategory, .collidesWith = 1 << 7};

// Stands where the character does, until it is told otherwise.
engine::Entity AddHitCollider(engine::World& world, engine::Entity character, const engine::Collider& collider);
// One for each collider of the figure, which moves them.
void AddHitColliders(engine::World& world, engine::Entity character, const engine::SceneObject& figure);

}  // namespace battle
