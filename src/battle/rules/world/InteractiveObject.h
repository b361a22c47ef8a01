#pragma once

#include <cstdint>

#include "engine/entity/Entity.h"
#include "engine/math/Types.h"

namespace engine {
class World;
}

namespace battle {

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

namespace InteractiveObjectCollidersUtils {

constexpr uint32_t kInteractionCategory = 1 << 5;

// Sets the box that players have to look at and reach, in the object's space. Replaces an existing one.
void AddInteractiveColliderWithCustomBounds(engine::World& world, engine::Entity object, const engine::Aabb& bounds);

}  // namespace InteractiveObjectCollidersUtils
}  // namespace battle
