#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ai/agents/AiComponents.h"
#include "ai/settings/AiBehaviorScripts.h"
#include "ai/settings/AiSettings.h"
#include "core/scripting/BehaviorTree.h"
#include "engine/entity/World.h"
#include "engine/scope/EntryPoints.h"
#include "items/data/GameplayConstantsData.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {
class BattleSession;
}

namespace ai {

class AIAgent;
class AIAgentsManager;

// Makes an agent for each AIAgentSpawnRequest.
class AiAgentSpawnSystem final : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint>,
                                 public engine::IInjectable {
 public:
  ENGINE_TYPE(AiAgentSpawnSystem)
  static void Place(engine::SystemPlace& p);

  void InjectFrom(engine::Scope& scope) override;

  using Properties = std::vector<core::BlackboardPropertyData>;
  // Makes a tree of the script that prepares bots, and the override or (for an empty id) the usual script.
  std::unique_ptr<core::BehaviorTree> CreateBehaviorTree(const std::string& scriptName,
                                                         const core::UniqueId& overrideUpdateBehaviorId,
                                                         Properties& scriptProperties) const;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Spawn(engine::Entity entity, const AIAgentSpawnRequest& request);
  void SetPatrol(AIAgent& agent, const AIAgentSpawnRequest& request) const;
  // Returns a node that only succeeds when there is no such script.
  std::unique_ptr<core::AbstractNode> GetBehaviorScriptOrDummy(const core::UniqueId& scriptId,
                                                               Properties& scriptProperties) const;

  engine::EntityQuery _requests;
  battle::BattleSession* _battleSession = nullptr;
  AIAgentsManager* _agentsManager = nullptr;  // null in sessions without bots
  const items::AIGlobalSettings* _globalSettings = nullptr;
  const IAISettingsDataRepository* _settings = nullptr;
  const IAiSoundsSettingsDataRepository* _soundsSettings = nullptr;
  const IAiWeaponsSettingsDataRepository* _weaponsSettings = nullptr;
  const IAiBehaviorScriptDataRepository* _scripts = nullptr;
};

}  // namespace ai
