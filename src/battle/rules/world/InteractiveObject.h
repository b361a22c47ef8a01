#pragma once

#include <cstdint>

#include "engine/entity/Entity.h"
#include "engine/math/Types.h"

namespace engine {
class World;
}

namespace battle {

// What players can do something with in the world. Each side has its own.
struct InteractiveObject {
  int32_t CurrentStateId = 0;
  uint32_t StateStartedTick = 0;
  uint32_t StateSyncTick = 0;
  bool IsDisabled = false;
  int32_t InteractionsMaxCount = 0;
  int32_t InteractionsCount = 0;
  bool EasyInteraction = false;
  bool InteractableOnClient = false;  // else players don't find it
};

// On a client's object that its player can't use now: what it is when he can.
struct DisabledInteractiveObject {
  int32_t InitialStateId = 0;
  bool EasyInteraction = false;
};

namespace InteractiveObjectCollidersUtils {

constexpr uint32_t kInteractionCategory = 1 << 5;

// Gives the object the box, in its own space, that players have to look at and reach. Replaces the one that it has.
void AddInteractiveColliderWithCustomBounds(engine::World& world, engine::Entity object, const engine::Aabb& bounds);

}  // namespace InteractiveObjectCollidersUtils
}  // namespace battle
