#pragma once

#include <cstdint>

#include "engine/entity/Entity.h"
#include "engine/entity/SystemGroup.h"
#include "engine/math/Types.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// How players use things on the map.
namespace battle {

// What players can do with a thing: the places of the list on the screen.
namespace InteractionAction {

constexpr int32_t kMain = 0;  // use it, whatever that means
constexpr int32_t kInspect = 1;
constexpr int32_t kPickUp = 2;
constexpr int32_t kDissect = 3;
constexpr int32_t kSwapFirst = 4;  // for what is worn in the first of the slots that fit
constexpr int32_t kSwapSecond = 5;

}  // namespace InteractionAction

// On a thing: somebody uses it in this tick.
struct Interaction {
  engine::Entity CharacterEntity;
  int32_t PlayerId = -1;
  engine::Vec3 LookDirection;
  int32_t Action = InteractionAction::kMain;
  uint32_t Tick = 0;
};

// It has to be held for so many seconds.
struct ContinuouslyInteractive {
  float InteractionDuration = 0;
};

// A list on such a thing, on servers: those who hold it.
struct ContinuouslyInteractionState {
  engine::Entity CharacterEntity;
  int32_t PlayerId = -1;
  bool CountableInteraction = false;  // counts against the thing's limit
};
struct HasInteractionsToUpdateTag {};  // somebody does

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

// After all others: things hear of each interaction once.
class InteractionCleanSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(InteractionCleanSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _interactions;
};

}  // namespace battle
