#pragma once

#include <cstdint>

#include "engine/entity/Entity.h"
#include "engine/entity/SystemGroup.h"
#include "engine/math/Types.h"

// How players use things on the map.
namespace battle {

// On a thing: somebody uses it in this tick.
struct Interaction {
  engine::Entity CharacterEntity;
  int32_t PlayerId = -1;
  engine::Vec3 LookDirection;
  int32_t Action = 0;  // the player's choice among those on offer
  uint32_t Tick = 0;
};

// It has to be held for so many seconds.
struct ContinuouslyInteractive {
  float InteractionDuration = 0;
};

// An entity of its own, for one tick: somebody has held a thing long enough.
struct ContinuouslyInteractionPerformedEvent {
  int32_t PlayerId = -1;
  bool CountableInteraction = false;
  engine::Entity ObjectEntity;
};

// Does what interactions ask for.
class InteractionSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(InteractionSystemGroup)
  static void Place(engine::SystemPlace& p);
};

}  // namespace battle
