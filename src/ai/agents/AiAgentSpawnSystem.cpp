/*
 * Turns spawn requests into bots on the server. Each update takes the entities that have a request
 * and a controller, looks up the bot's settings, equipment and attributes, builds its behaviour
 * tree and gives all of it to AIAgentsManager. The agent then gets its guard area and patrol.
 * InjectFrom has to run before the first update; without an agents manager in the scope, the
 * system leaves requests alone. A failed lookup is logged and ends that spawn without an agent.
 */
#include "ai/agents/AiAgentSpawnSystem.h"

#include <utility>

#include "ai/agents/AIAgentsManager.h"
#include "ai/agents/AIUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/SpawnPoints.h"
#include "core/config/ConfigVar.h"
#include "core/scripting/Composites.h"
#include "core/scripting/GeneralNodes.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::UniqueId;
using engine::Entity;

static const engine::Logger kLog = engine::Logger::Get("AiAgentSpawnSystem");

// The config variable can only switch friendly fire on: when it's false, the bot's own data
// decides.
static AIControllerSettings CreateAIPlayerSettingsFromData(const AISettingsData& data) {
  const AISettingsData::MeleeFightSettingsData& melee = data.MeleeFightSettings;
  const AISettingsData::RangeFightSettingsData& range = data.RangeFightSettings;
  return {.ExperienceForKill = data.ExperienceForKill,
          .EnableFriendlyFire = AIUtils::FriendlyFireEnabled->BoolValue() || data.AllowFriendlyFire,
          .EnableInfiniteMagazine = data.AllowInfiniteMagazine,
          .LeakageApplyChanceMultiplier = data.LeakageApplyChanceMultiplier,
          .JammedApplyChanceMultiplier = data.JammedApplyChanceMultiplier,
          .OverrideMeleeDamageData = melee.OverrideDamageData,
          .OverrideMeleeDamageEffect = melee.OverrideDamageEffects,
          .MeleeDamageData = melee.DamageData,
          .MeleeDamageEffectData = melee.DamageEffectData,
          .OverrideFirearmDamageData = range.OverrideDamageData,
          .OverrideFirearmDamageEffect = range.OverrideDamageEffects,
          .FirearmDamageData = range.DamageData,
          .FirearmDamageEffectData = range.DamageEffectData};
}

void AiAgentSpawnSystem::Describe(engine::TypeBuilder<AiAgentSpawnSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void AiAgentSpawnSystem::Place(engine::SystemPlace& p) {
  p.In("AiInitializationSystemGroup").Last().On(engine::WorldKind::Server).NeedsServices();
}

void AiAgentSpawnSystem::InjectFrom(engine::Scope& scope) {
  // The manager is optional. Without it the other pointers stay unset, so OnUpdate checks it
  // before using any of them.
  _agentsManager = scope.TryGet<AIAgentsManager>();
  if (!_agentsManager) return;
  scope.Get(_battleSession, _settings, _soundsSettings, _weaponsSettings, _scripts);
  _globalSettings = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().AISettings;
}

void AiAgentSpawnSystem::OnCreate() {
  // A request on an entity without a controller component isn't matched and waits until the entity
  // has one.
  _requests = NewQuery().All<AIAgentSpawnRequest, AIControllerComponent>();
}

void AiAgentSpawnSystem::OnUpdate() {
  if (!_agentsManager) return;
  Each(_requests, [this](Entity entity) {
    // Removed before the spawn so that a request is handled once, even when Spawn gives up early.
    // The next line still reads the component, so this relies on commands being applied later.
    Commands().Remove<AIAgentSpawnRequest>(entity);
    Spawn(entity, *GetWorld().Get<AIAgentSpawnRequest>(entity));
  });
}

void AiAgentSpawnSystem::Spawn(Entity entity, const AIAgentSpawnRequest& request) {
  // When the variable is set, the request's own settings id is ignored and each bot gets the
  // global default settings.
  const bool isDefault = AIUtils::OnlyDefaultSettingsEnabled->BoolValue();
  const UniqueId settingsId = isDefault ? _globalSettings->AIPlayerDefaultSettings : request.AiSettingsId;
  const AISettingsData* settings = _settings->TryGetData(settingsId);
  if (!settings) {
    kLog.Error("Can't find settings for an agent (AiSettingsId={AiSettingsId})", settingsId);
    return;
  }
  // The ids for weapons and sounds come from the settings found above, so the default settings
  // also bring their own weapons and sounds.
  const AiWeaponsSettingsData* weapons = _weaponsSettings->TryGetData(settings->WeaponsHandlingSettingsId);
  if (!weapons) {
    kLog.Error(
        "Can't find weapons settings for an agent (settingsId={AiSettingsId};weaponSettingsId={WeaponsSettingsId})",
        settingsId, settings->WeaponsHandlingSettingsId);
    return;
  }
  const AiSoundsSettingsData* sounds = _soundsSettings->TryGetData(settings->SoundsHearingSettingsId);
  if (!sounds) {
    kLog.Error("Can't find sounds settings for an agent (settingsId={AiSettingsId};soundSettingsId={SoundsSettingsId})",
               settingsId, settings->SoundsHearingSettingsId);
    return;
  }
  items::Equipment* equipment = _battleSession->GetPlayerEquipment(request.PlayerId);
  if (!equipment) {
    kLog.Error("Can't find equipment for an agent (playerId={PlayerId})", request.PlayerId);
    return;
  }
  Commands().Add(entity, CreateAIPlayerSettingsFromData(*settings));
  const battle::BattleSession::Player& player = *_battleSession->FindPlayer(request.PlayerId);
  if (!player.Attributes) {
    kLog.Error("Can't find attributes for an agent (playerId={PlayerId})", request.PlayerId);
    return;
  }
  const std::shared_ptr<battle::CharacterAttributes> attributes = player.Attributes->Attributes();
  if (settings->AttributeModifications)
    attributes->AttributeHost.AddAttributeModificationSource(settings->AttributeModifications);
  kLog.Debug("New agent added to battle session (PlayerId={PlayerId};AccountId={AccountId};AiSettings={AiSettings})",
             request.PlayerId, player.Account.GetId(), request.AiSettingsId);

  // CreateBehaviorTree fills this with the variables of both scripts, so it has to run before the
  // list is moved into the new agent's data.
  Properties scriptProperties;
  auto tree = CreateBehaviorTree("AIAgentScript_" + std::to_string(request.PlayerId),
                                 settings->BehaviorSettings.UpdateBehaviorScriptId, scriptProperties);
  // AttributeHost uses the aliasing constructor of shared_ptr: it points to the member but shares
  // ownership of the whole CharacterAttributes, which can't be destroyed while a copy of that
  // pointer exists.
  AIAgent& agent = _agentsManager->CreateAiAgent({.PlayerId = request.PlayerId,
                                                  .Entity = entity,
                                                  .Equipment = *equipment,
                                                  .Settings = *settings,
                                                  .SoundsSettings = *sounds,
                                                  .WeaponsSettings = *weapons,
                                                  .BehaviorTree = std::move(tree),
                                                  .IntroBehaviorId = request.OverrideIntroBehaviorId,
                                                  .AttributeHost = {attributes, &attributes->AttributeHost},
                                                  .ScriptProperties = std::move(scriptProperties)});
  Commands().Add(entity, AIKnownObjectsList());
  Commands().Add(entity, AIDamageHitList());
  agent.GuardAreaEntity = request.GuardAreaEntity;
  SetPatrol(agent, request);
}

void AiAgentSpawnSystem::SetPatrol(AIAgent& agent, const AIAgentSpawnRequest& request) const {
  AIPatrollingInfo& patrol = agent.PatrollingInfo;
  // Set before the early returns, so it reaches the agent even when there are no waypoints.
  patrol.AllowPatrolWayPointsRandomly = request.AllowPatrolWayPointsRandomly;
  const auto* waypoints = GetWorld().Get<battle::SpawnPointWaypointsList>(request.PatrolWaypointsEntity);
  if (!waypoints || waypoints->Count() < 2) return;  // one point makes no patrol
  for (const battle::SpawnPointWaypoint& point : *waypoints) patrol.AddWaypoint(point.Position);
  // Viewpoints come after the waypoints, since their indices are checked against the number of
  // points in the patrol: with 3 points, 0 to 2 are kept and -1 or 3 is skipped.
  const auto* viewpoints = GetWorld().Get<battle::SpawnPointViewpointsList>(request.PatrolWaypointsEntity);
  if (!viewpoints) return;
  for (const battle::SpawnPointViewpoint& point : *viewpoints)
    if (point.PointIndex >= 0 && point.PointIndex < patrol.PointsCount())
      patrol.AddViewpoint(point.PointIndex, point.Position);
}

// --- Behaviour tree

std::unique_ptr<core::BehaviorTree> AiAgentSpawnSystem::CreateBehaviorTree(const std::string& scriptName,
                                                                           const UniqueId& overrideUpdateBehaviorId,
                                                                           Properties& scriptProperties) const {
  // Initialisation comes first and the update script second; scriptProperties gets their variables
  // in the same order, and duplicates stay. A bot's settings can replace only the update script.
  auto root = std::make_unique<core::Sequencer>();
  root->AddChild(GetBehaviorScriptOrDummy(_globalSettings->InitializeDefaultBehavior, scriptProperties));
  root->AddChild(GetBehaviorScriptOrDummy(
      overrideUpdateBehaviorId.IsEmpty() ? _globalSettings->UpdateDefaultBehavior : overrideUpdateBehaviorId,
      scriptProperties));
  return std::make_unique<core::BehaviorTree>(std::move(root), scriptName);
}

std::unique_ptr<core::AbstractNode> AiAgentSpawnSystem::GetBehaviorScriptOrDummy(const UniqueId& scriptId,
                                                                                 Properties& scriptProperties) const {
  const core::BehaviorTreeScriptData* script = _scripts->TryGetData(scriptId);
  // An unknown id or a script without a root gives a node that succeeds, so that the sequence
  // isn't stopped by it. No variables are added then.
  if (!script || !script->RootNode) return core::DummyNode::Make({.Result = core::NodeState::Success});
  scriptProperties.insert(scriptProperties.end(), script->Properties.begin(), script->Properties.end());
  // Cloned because the script data keeps its own node and several bots can use the same script,
  // while each tree owns its nodes.
  return script->RootNode->Clone();
}

}  // namespace ai
