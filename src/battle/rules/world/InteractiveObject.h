#pragma once

#include <cstdint>

#include "battle/stage/scene/CollisionCategories.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/physics/CollisionFilter.h"

namespace engine {
class World;
}

namespace battle {

struct InteractiveObjectShape;

// On entities that players can use. Not sent: each world has its own.
struct InteractiveObject {
  int32_t CurrentStateId = 0;
  uint32_t StateStartedTick = 0;
  uint32_t StateSyncTick = 0;
  bool IsDisabled = false;
  int32_t InteractionsMaxCount = 0;
  int32_t InteractionsCount = 0;
  bool EasyInteraction = false;
  bool InteractableOnClient = false;  // with false, players can't find the object
  bool IsUsedUp = false;              // nobody can find it any more: it would hide what lies before it
};

// On a client's object that its player can't use now: the InteractiveObject to restore.
struct DisabledInteractiveObject {
  int32_t InitialStateId = 0;
  bool EasyInteraction = false;
};

// Give objects the colliders that players look at and reach for, in the object's space. They replace existing ones.
namespace InteractiveObjectCollidersUtils {

constexpr engine::CollisionFilter kInteractionFilter{
    .belongsTo = CollisionCategory::kUsable,
    .collidesWith = CollisionCategory::kQueries | CollisionCategory::kHighlightQueries};
constexpr engine::CollisionFilter kEnvironmentFilter{
    .belongsTo = CollisionCategory::kMap,
    .collidesWith = ~(CollisionCategory::kMap | CollisionCategory::kHitBoxes | CollisionCategory::kZones |
                      CollisionCategory::kUsable | CollisionCategory::kWalkerBlockers |
                      CollisionCategory::kHighlightQueries | CollisionCategory::kCameraBlockers)};

void AddInteractiveColliderWithCustomBounds(engine::World& world, engine::Entity object, const engine::Aabb& bounds);
// The colliders that the object's visual asks for, else a box around the visual.
void AddColliders(engine::World& world, engine::Entity object, const InteractiveObjectShape& shape);

}  // namespace InteractiveObjectCollidersUtils
}  // namespace battle
