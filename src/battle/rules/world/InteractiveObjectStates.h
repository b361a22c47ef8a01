#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Flags.h"
#include "engine/entity/DynamicList.h"
#include "engine/scene/Component.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// Objects that players use can have states, set by design: a lamp that is on or off, a machine that runs for a while.
// State 0 means none.
namespace battle {

// A list on the object: its possible states.
struct InteractiveObjectStateList {
  int32_t StateId = 0;
  bool IsDisabled = false;  // players can't use the object in this state
  bool IsAnimated = false;  // the object moves in this state; else it only takes the state's pose
  float StateDuration = 0;  // seconds until the next state follows automatically; 0: never
  int32_t NextStateId = 0;

  // -1 when there is no such state.
  static int GetIndex(const engine::DynamicList<InteractiveObjectStateList>& states, int32_t stateId);
};

// On the object: asks for a new state. A new request replaces one that waits.
struct InteractiveObjectSetStateRequest {
  int32_t StateId = 0;
  uint32_t StateTickStared = 0;  // when the state begins; 0: when the request is handled
  uint32_t TickRequested = 0;
  float Delay = 0;                               // seconds after TickRequested
  bool PreventChangeStateAutomatically = false;  // the next state doesn't follow automatically
};

// The side from which a player uses an object. Flags.
enum class InteractionSide : int32_t { None = 0, Front = 1, Back = 2, Any = 3 };
void Describe(engine::TypeBuilder<InteractionSide>& t);
ENGINE_FLAGS(InteractionSide);

// A list on the object: the changes of state that players cause by using it.
struct InteractionTrigger {
  int32_t FromStateId = 0;
  int32_t ToStateId = 0;
  battle::InteractionSide InteractionSide{};

  // The index of the first trigger that fits, or -1.
  static int GetIndex(const engine::DynamicList<InteractionTrigger>& triggers, int32_t stateId,
                      battle::InteractionSide side);
};

// --- Components for maps, beside an InteractiveObjectAuthoring

class InteractiveObjectStatesAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(InteractiveObjectStatesAuthoring)

  struct InteractionNextState {
    ENGINE_RECORD(InteractionNextState)
    int32_t StateId = 0;
    float Delay = 0;  // seconds
  };
  struct InteractionState {
    ENGINE_RECORD(InteractionState)
    int32_t StateId = 0;
    bool Disabled = false;
    bool IsAnimated = false;
    bool IsFinite = false;  // NextState follows automatically
    InteractionNextState NextState;
  };

  void Convert(engine::ConvertContext& context) override;

 private:
  std::vector<InteractionState> _interactionStates;
};

class InteractionTriggerAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(InteractionTriggerAuthoring)

  struct StateTransition {
    ENGINE_RECORD(StateTransition)
    int32_t FromStateId = 0;
    int32_t ToStateId = 0;
  };
  struct InteractionSettings {
    ENGINE_RECORD(InteractionSettings)
    battle::InteractionSide InteractionSide = battle::InteractionSide::Any;
    std::vector<StateTransition> StateTransitions;
  };

  void Convert(engine::ConvertContext& context) override;

 private:
  std::vector<InteractionSettings> _interactionSettings;
};

// --- Systems of every world

class InteractiveObjectStateApplySystem final
    : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint> {
 public:
  ENGINE_TYPE(InteractiveObjectStateApplySystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Apply(engine::Entity entity, const InteractiveObjectSetStateRequest& request);
  void SetAnimated(engine::Entity entity, bool isAnimated);

  engine::EntityQuery _requests;
};

class InteractionTriggerUpdateSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(InteractionTriggerUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _usedObjects;
};

}  // namespace battle
