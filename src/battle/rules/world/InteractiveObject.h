#pragma once

#include <cstdint>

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
};

// On a client's object that its player can't use now: the InteractiveObject to restore.
struct DisabledInteractiveObject {
  int32_t InitialStateId = 0;
  bool EasyInteraction = false;
};

// Give objects the colliders that players look at and reach for, in the object's space. They replace existing ones.
namespace InteractiveObjectCollidersUtils {

constexpr uint32_t kInteractionCategory = 1 << 5;
constexpr engine::CollisionFilter kInteractionFilter{.belongsTo = kInteractionCategory, .collidesWith = 0x180};
constexpr engine::CollisionFilter kEnvironmentFilter{.belongsTo = 1, .collidesWith = 0xFFFFFC8A};

void AddInteractiveColliderWithCustomBounds(engine::World& world, engine::Entity object, const engine::Aabb& bounds);
// The colliders that the object's visual asks for, else a box around the visual.
void AddColliders(engine::World& world, engine::Entity object, const InteractiveObjectShape& shape);

}  // namespace InteractiveObjectCollidersUtils
}  // namespace battle
