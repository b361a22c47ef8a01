#pragma once

#include "ai/agents/AiSystemGroups.h"
#include "engine/entity/World.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace ai {

class AIAgent;
class AIAgentsManager;
class INavmeshState;

// Lets the agents think: it tells new ones which character is theirs, ends those whose bot is gone, and gives the
// others their turns.
class AiBehaviorUpdateSystem final : public net::SystemBaseWithCommandBuffer<EndAiSimulationCommandBufferSystem>,
                                     public engine::IInjectable {
 public:
  ENGINE_TYPE(AiBehaviorUpdateSystem)
  static void Place(engine::SystemPlace& p);

  void InjectFrom(engine::Scope& scope) override;

 private:
  // On the entities of bots whose agent knows them.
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

// Ends bots whose character has died. The body stays, and keeps still.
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
