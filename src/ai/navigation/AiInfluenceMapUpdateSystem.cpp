/*
 * Keeps the influence maps on the server in step with the bots that exist. Each update compares
 * two components: a controller without the state marker means that a map must be made, a marker
 * without a controller means that it must go. The marker is therefore the record of which entities
 * own a map, and has to change together with the map.
 */
#include "ai/navigation/AiInfluenceMapUpdateSystem.h"

#include <algorithm>

#include "ai/agents/AIAgentsManager.h"
#include "ai/agents/AIUtils.h"
#include "ai/navigation/InfluenceMapManager.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/SystemGroups.h"

namespace ai {

using engine::Entity;

static core::ConfigVar* _influenceMapDebugEnabled;  // unused

void AiInfluenceMapUpdateSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_influenceMapDebugEnabled,
                         {"ai.influence_map_debug_enable", "false", "Enables AI influence map"});
}

void AiInfluenceMapUpdateSystem::Describe(engine::TypeBuilder<AiInfluenceMapUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void AiInfluenceMapUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AiDataCollectingSystemGroup").After("AiControllerStateUpdateSystem").On(engine::WorldKind::Server);
  p.NeedsServices();
}

void AiInfluenceMapUpdateSystem::InjectFrom(engine::Scope& scope) {
  _agentsManager = scope.TryGet<AIAgentsManager>();
  _influenceMapManager = scope.TryGet<InfluenceMapManager>();
}

void AiInfluenceMapUpdateSystem::OnCreate() {
  _newBots = NewQuery().All<AIControllerComponent>().None<AIInfluenceMapState>();
  // Relies on the marker being a cleanup component, which stays on the entity when the controller
  // is gone.
  _goneBots = NewQuery().All<AIInfluenceMapState>().None<AIControllerComponent>();
}

void AiInfluenceMapUpdateSystem::OnUpdate() {
  // Skipping an update loses nothing: the markers stay as they are, so waiting bots still match
  // the queries when path finding is enabled.
  if (!_agentsManager || !_influenceMapManager || !AIUtils::PathFindingEnabled->BoolValue()) return;
  Each(_newBots, [this](Entity entity) {
    const AIAgent* agent = _agentsManager->TryGetAiAgent(entity);
    // No marker is added in this case, so the bot is tried again in the next update.
    if (!agent) return;
    _influenceMapManager->AddInfluenceMapForEntity(entity, ConfigurationOf(agent->GlobalSettings, agent->Settings));
    Commands().Add(entity, AIInfluenceMapState());
  });
  Each(_goneBots, [this](Entity entity) {
    _influenceMapManager->RemoveInfluenceMapForEntity(entity);
    Commands().Remove<AIInfluenceMapState>(entity);
  });
}

items::InfluenceMapConfiguration AiInfluenceMapUpdateSystem::ConfigurationOf(
    const items::AIGlobalSettings& globalSettings, const AISettingsData& settings) {
  const AISettingsData::AiNavigationSettingsData& navigation = settings.NavigationSettings;
  // A copy, so the values for this type of bot don't reach the shared settings.
  items::InfluenceMapConfiguration configuration = globalSettings.InfluenceMapSettings;
  // At least one circle, as the next line divides by the count. A range of 12 with 4 circles gives
  // steps of 3; with 0 circles it gives one step of 12.
  configuration.CirclesCount = std::max(navigation.InfluenceMapCircles, 1);
  configuration.RadiusStep = navigation.InfluenceMapRange / static_cast<float>(configuration.CirclesCount);
  configuration.UpperCastOffset = navigation.InfluenceMapUpperCastOffset;
  configuration.BottomCastOffset = navigation.InfluenceMapBottomCastOffset;
  return configuration;
}

}  // namespace ai
