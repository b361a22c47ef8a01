#pragma once

#include "ai/agents/AiSystemGroups.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/data/AiGlobalSettings.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class ConfigVarManager;
}

namespace ai {

class AIAgentsManager;
class InfluenceMapManager;
struct AISettingsData;

// On the entities of bots that have an influence map.
struct AIInfluenceMapState {
  static constexpr bool kIsCleanup = true;
};

// Makes the influence maps of new bots, and removes those of destroyed bots.
class AiInfluenceMapUpdateSystem final : public net::SystemBaseWithCommandBuffer<EndAiSimulationCommandBufferSystem>,
                                         public engine::IInjectable {
 public:
  ENGINE_TYPE(AiInfluenceMapUpdateSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  void InjectFrom(engine::Scope& scope) override;

  // The rings depend on the type of bot, all other values are the same for all.
  static items::InfluenceMapConfiguration ConfigurationOf(const items::AIGlobalSettings& globalSettings,
                                                          const AISettingsData& settings);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newBots, _goneBots;
  const AIAgentsManager* _agentsManager = nullptr;  // null in sessions without bots
  InfluenceMapManager* _influenceMapManager = nullptr;
};

}  // namespace ai
