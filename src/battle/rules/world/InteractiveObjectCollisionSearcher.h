#pragma once

#include <cstdint>

#include "battle/rules/state/TriggerZone.h"

namespace engine {
class CollisionWorld;
class World;
}  // namespace engine

namespace battle {

struct AimingState;

// The character that looks for an object to use, and its reach.
struct InteractionSearch {
  const engine::World& World;
  const engine::CollisionWorld& CollisionWorld;
  engine::Entity CharacterEntity;
  const battle::AimingState& AimingState;
  const engine::DynamicList<InsideTriggerZone>* InteractionZoneEntities = nullptr;  // entities near the character
  float MaxCastDistance = 0;                                                        // metres
  float InteractionZoneSectorAngle = 0;  // degrees in which the character notices objects beside its view
  bool UseProjectedOnGroundDirectionForSectorAngle = false;
  float InnerCircleInteractionDistance = 0;  // within this distance the direction doesn't matter; 0: never
};

// Finds the object that a character would use now: the object in its view, else one near it. Null when there is none.
namespace InteractiveObjectCollisionSearcher {

// Ignores entities that came near in that tick or later; 0: ignores none.
engine::Entity GetInteractiveEntityOnClient(const InteractionSearch& search, uint32_t startSearchingEntityTick);

// Returns the character that the player's client has named, if it is near enough; else an object, never a character.
engine::Entity GetInteractiveEntityOnServer(const InteractionSearch& search, int32_t playerId,
                                            engine::Entity characterFromClient);

}  // namespace InteractiveObjectCollisionSearcher
}  // namespace battle
