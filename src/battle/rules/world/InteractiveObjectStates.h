#pragma once

#include <cstdint>
#include <vector>

#include "engine/entity/DynamicList.h"
#include "engine/scene/Component.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// Things that players use can have states, by design: a lamp that is on or off, a machine that runs for a while.
// Number 0 stands for none.
namespace battle {

// A list on the thing.
struct InteractiveObjectStateList {
  int32_t StateId = 0;
  bool IsDisabled = false;  // nobody can use it meanwhile
  float StateDuration = 0;  // seconds, after which the next one comes by itself; 0 for never
  int32_t NextStateId = 0;

  // -1 when there is no such state.
  static int GetIndex(const engine::DynamicList<InteractiveObjectStateList>& states, int32_t stateId);
};

// On the thing: it is to change its state. A new one takes the place of one that waits.
struct InteractiveObjectSetStateRequest {
  int32_t StateId = 0;
  uint32_t StateTickStared = 0;  // since when it counts; 0 for the moment when it comes
  uint32_t TickRequested = 0;
  float Delay = 0;                               // seconds from then on
  bool PreventChangeStateAutomatically = false;  // it stays
};

// From which side of a thing somebody uses it. Flags.
enum class InteractionSide : int32_t { None = 0, Front = 1, Back = 2, Any = 3 };
void Describe(engine::TypeBuilder<InteractionSide>& t);

// A list on the thing: the states that it takes when it is used.
struct InteractionTrigger {
  int32_t FromStateId = 0;
  int32_t ToStateId = 0;
  battle::InteractionSide InteractionSide{};

  // The first that fits, -1 for none.
  static int GetIndex(const engine::DynamicList<InteractionTrigger>& triggers, int32_t stateId,
                      battle::InteractionSide side);
};

// --- On the map, beside an InteractiveObjectAuthoring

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
    bool IsFinite = false;  // the next one follows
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

// --- In every world

class InteractiveObjectStateApplySystem final : public engine::System {
 public:
  ENGINE_TYPE(InteractiveObjectStateApplySystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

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
