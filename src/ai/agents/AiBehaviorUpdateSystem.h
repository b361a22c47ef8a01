#pragma once

#include "ai/agents/AiSystemGroups.h"
#include "engine/entity/World.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace ai {

class AIAgent;
class AIAgentsManager;
class INavmeshState;

// Updates the agents: assigns new agents their characters, removes the agents of destroyed bots, and gives the other
// agents their turns.
class AiBehaviorUpdateSystem final : public net::SystemBaseWithCommandBuffer<EndAiSimulationCommandBufferSystem>,
                                     public engine::IInjectable {
 public:
  ENGINE_TYPE(AiBehaviorUpdateSystem)
  static void Place(engine::SystemPlace& p);

  void InjectFrom(engine::Scope& scope) override;

 private:
  // On the entities of bots that have an agent.
  struct AIBehaviorState {
    static constexpr bool kIsCleanup = true;
  };

  void OnCreate() override;
  void OnUpdate() override;
  void InitializeBehavior();
  void ReleaseBehavior();
  void UpdateBehavior();

  engine::EntityQuery _newBots, _goneBots;
  AIAgentsManager* _agentsManager = nullptr;  // null in sessions without bots
  INavmeshState* _navmeshManager = nullptr;
};

// Ends bots whose character has died. The body stays and doesn't move any more.
class AiTerminateSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(AiTerminateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _bots;
};

}  // namespace ai
