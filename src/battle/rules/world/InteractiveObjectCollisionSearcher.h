#pragma once

#include <cstdint>

#include "battle/rules/zones/TriggerZone.h"

namespace engine {
class CollisionWorld;
class World;
}  // namespace engine

namespace battle {

struct AimingState;

// Who looks for something to use, and how far he reaches.
struct InteractionSearch {
  const engine::World& World;
  const engine::CollisionWorld& CollisionWorld;
  engine::Entity CharacterEntity;
  const battle::AimingState& AimingState;
  const engine::DynamicList<InsideTriggerZone>* InteractionZoneEntities = nullptr;  // what is around him
  float MaxCastDistance = 0;                                                        // metres
  float InteractionZoneSectorAngle = 0;  // degrees, as wide as he sees things that he doesn't look at
  bool UseProjectedOnGroundDirectionForSectorAngle = false;
  float InnerCircleInteractionDistance = 0;  // within it things count wherever he looks; 0 for never
};

// Finds what a character is about to use: what he looks at, else something near him. Null when there is nothing.
namespace InteractiveObjectCollisionSearcher {

// Passes over what came near in the tick or later; 0 for no limit.
engine::Entity GetInteractiveEntityOnClient(const InteractionSearch& search, uint32_t startSearchingEntityTick);

// The player's client may name another character, which counts when it is near enough; without that none does.
engine::Entity GetInteractiveEntityOnServer(const InteractionSearch& search, int32_t playerId,
                                            engine::Entity characterFromClient);

}  // namespace InteractiveObjectCollisionSearcher
}  // namespace battle
