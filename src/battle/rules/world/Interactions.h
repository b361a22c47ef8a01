#pragma once

#include <cstdint>

#include "engine/entity/Entity.h"
#include "engine/entity/SystemGroup.h"
#include "engine/math/Types.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// How players use objects of the map.
namespace battle {

// The actions that players can do with an object: indices of the list on the screen.
namespace InteractionAction {

constexpr int32_t kMain = 0;  // the object's own action, such as opening a door
constexpr int32_t kInspect = 1;
constexpr int32_t kPickUp = 2;
constexpr int32_t kDissect = 3;
constexpr int32_t kSwapFirst = 4;  // for the item in the first slot that fits
constexpr int32_t kSwapSecond = 5;

}  // namespace InteractionAction

// On an object: a player uses it in this tick.
struct Interaction {
  engine::Entity CharacterEntity;
  int32_t PlayerId = -1;
  engine::Vec3 LookDirection;
  int32_t Action = InteractionAction::kMain;
  uint32_t Tick = 0;
};

struct Interactable {};                // offers the object's own action, also beside others
struct InteractionRequiresItemTag {};  // players need certain items for it

// On an object that players have to hold for so many seconds.
struct ContinuouslyInteractive {
  float InteractionDuration = 0;
};

// A list on an object, on servers: the players who hold it.
struct ContinuouslyInteractionState {
  engine::Entity CharacterEntity;
  int32_t PlayerId = -1;
  bool CountableInteraction = false;  // counts against the object's limit
};
struct HasInteractionsToUpdateTag {};  // a player holds the object

// An entity of its own, for one tick: a player has held an object long enough.
struct ContinuouslyInteractionPerformedEvent {
  int32_t PlayerId = -1;
  bool CountableInteraction = false;
  engine::Entity ObjectEntity;
};

// The group of the systems that carry out interactions.
class InteractionSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(InteractionSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// For clients: lets the animators of objects react when a player uses the object.
class InteractionAnimationSystem final : public engine::System {
 public:
  ENGINE_TYPE(InteractionAnimationSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _interactions;
};

// Runs after all other interaction systems and removes each Interaction, so that it is handled only once.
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
