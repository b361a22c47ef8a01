/*
 * Enters what the bots consist of into four registries: described types, data repositories, config
 * variables and entity systems. The four functions share no state and each fills only the registry
 * it is given, so the caller decides when each runs. The lists are written by hand: a new class
 * needs its header included above and an entry in the matching function. Some classes appear in
 * two of them, once for themselves and once for their config variables.
 */
#include "ai/Register.h"

#include "ai/actions/CanNotHitTargetConsideration.h"
#include "ai/actions/FightActions.h"
#include "ai/actions/MovementActions.h"
#include "ai/actions/WeaponActions.h"
#include "ai/agents/AIAgentsManager.h"
#include "ai/agents/AIUtils.h"
#include "ai/agents/AiAgentSpawnSystem.h"
#include "ai/agents/AiBehaviorUpdateSystem.h"
#include "ai/agents/AiControllerSystems.h"
#include "ai/agents/AiSystemGroups.h"
#include "ai/navigation/AiInfluenceMapUpdateSystem.h"
#include "ai/navigation/AreaNodes.h"
#include "ai/navigation/MapAuthoring.h"
#include "ai/navigation/NavmeshGateSystem.h"
#include "ai/navigation/NavmeshManager.h"
#include "ai/navigation/NavmeshQuerySystemBase.h"
#include "ai/nodes/AgentStateNodes.h"
#include "ai/nodes/AiSubTreeNode.h"
#include "ai/nodes/AnxietyNodes.h"
#include "ai/nodes/CharacterInformationNodes.h"
#include "ai/nodes/CombatNodes.h"
#include "ai/nodes/CoverNodes.h"
#include "ai/nodes/CreateItemInEquipmentNode.h"
#include "ai/nodes/EquipmentNodes.h"
#include "ai/nodes/FigureNodes.h"
#include "ai/nodes/FiringNodes.h"
#include "ai/nodes/IdleNodes.h"
#include "ai/nodes/ImpactNodes.h"
#include "ai/nodes/InfluenceMapNodes.h"
#include "ai/nodes/InitializeBlackboardNode.h"
#include "ai/nodes/InputNodes.h"
#include "ai/nodes/LookNodes.h"
#include "ai/nodes/MoveAlongRouteNode.h"
#include "ai/nodes/MovementNodes.h"
#include "ai/nodes/PathNodes.h"
#include "ai/nodes/SuspectAreaNodes.h"
#include "ai/nodes/TargetNodes.h"
#include "ai/nodes/UpdateEnemiesInfoNode.h"
#include "ai/nodes/UpdateOutOfGuardAreaNode.h"
#include "ai/nodes/UpdateSoundEventsNode.h"
#include "ai/perception/AiCharacterInfoUpdateSystem.h"
#include "ai/perception/AiHandleDamageSystem.h"
#include "ai/perception/AiObjectSystems.h"
#include "ai/perception/AiSightHandleSystem.h"
#include "ai/perception/AiSoundHandleSystem.h"
#include "ai/settings/AiBehaviorScripts.h"
#include "ai/settings/AiSettings.h"
#include "ai/spawn/AiCharacterSpawnSystem.h"
#include "ai/spawn/AiSpawnPointUpdateSystem.h"
#include "ai/spawn/BotNameFactory.h"
#include "ai/spawn/BotPresets.h"
#include "ai/spawn/SpawnBotEvents.h"
#include "ai/spawn/SpawnBotNodes.h"
#include "ai/spawn/SpawnBotsInAreaSystem.h"
#include "ai/states/InvestigateBehaviorState.h"
#include "ai/states/RangeFightBehaviorState.h"
#include "ai/states/ThreatStates.h"
#include "core/config/ConfigVarManager.h"
#include "core/data/RepositoryList.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/types/TypeRegistry.h"

namespace ai {

// Files can name a type by its class name, as the bench templates do with "type": "RowView".
// Renaming a class listed here can therefore affect files as well as code.
void RegisterTypes(engine::TypeRegistry& r) {
  // Set before the first Add, so that the module is named when the types arrive.
  r.Module("ai");
  // The three authoring components, which are not nodes.
  r.Add<AreaAuthoring, NavmeshAuthoring, NavmeshGateAuthoring>();
  r.Add<CheckPointInsideAreaNode, GetRandomPointFromAreaNode>();
  // Nodes of behaviour trees.
  r.Add<AiSubTreeNode, InitializeBlackboardNode, AiAfterInitializationNode, ReadCharacterInformationNode>();
  r.Add<UpdateAlertStateNode, UpdateDamageRatingNode, UpdateDangerObjectThreatNode, LeaveSquadNode>();
  r.Add<UpdateAimingAccuracyNode, UpdateAimingInputNode, UpdateButtonsInputNode, MoveAlongRouteNode>();
  // SetPathDestinationPoint doesn't end in Node, nor does TakeUsableItemFromSlot further down, so
  // a search for that suffix misses them.
  r.Add<MoveToPositionNode, StartMovingTheRouteNode, StopMovingNode, SetPathDestinationPoint,
        SetNavmeshPathPointNode>();
  r.Add<AddNavmeshPathPointNode, CalculateNavmeshPathNode, GetPointFromNavmeshNode, GetPointFromNavmeshPathNode>();
  r.Add<GetNextPatrollingPointIndexNode, GetPointFromPatrollingPathNode, GetPointFromPatrollingRandomViewpointNode,
        GetRandomIndexFromPathNode>();
  r.Add<IncreaseAnxietyFromImpactNode, IncreaseAnxietyFromSightNode, DecreaseAnxietyNode, SetAnxietyPowerLevelNode>();
  r.Add<WriteCharacterInformationNode, UpdateSettingsNode, UpdateOutOfGuardAreaNode>();
  // UpdateSoundEventsNode also has config variables, which RegisterConfigVars adds separately.
  r.Add<AddSuspectAreaNode, ClearSuspectAreasNode, GetPointFromSuspectAreaNode, UpdateSuspectAreasNode,
        SetSuspectAreaInvestigatedNode, UpdateSoundEventsNode, MakeSoundNode, StopSoundNode, ControlVisualEffectNode>();
  // The nodes named after the influence map are only the script side. AiInfluenceMapUpdateSystem
  // is an entity system and is added in RegisterSystems.
  r.Add<CalculateInfluenceMapNode, GetPointFromInfluenceMapNode, GetPointFromInfluenceMarkerNode,
        UpdateInfluenceMapEnemiesInformationNode, UpdateInfluenceMapGrenadesInformationNode,
        UpdateInfluenceMapImpactsInformationNode>();
  r.Add<GatherImpactInfoNode, GatherEnemyInfoFromImpactNode, GatherSuspectAreaFromImpactNode>();
  r.Add<HasEnemyNode, LostEnemyTargetNode, SelectNearestTargetNode, SelectMeleeTargetNode, SelectDangerousTargetNode,
        UpdateMeleeFightRatingNode>();
  r.Add<CalculateProjectileAccuracyNode, CastALookAtPointNode, CheckEnemyTargetExistsNode, CheckEnemyTargetIsMovingNode,
        CheckFightModeNode, CheckMeleeTargetReachableNode, CheckMovingStateNode>();
  r.Add<CheckPositionIsCoverNode, GetPointForRetreatNode>();
  r.Add<LeaveIdleStateNode, StartIdleStateNode, EnterIdleStateNode, UpdateIdleStateNode>();
  r.Add<TakePreferredWeaponNode, TakeWeaponFromSlotNode, TakeUsableItemFromSlot, HasItemInEquipmentNode,
        CreateItemInEquipmentNode>();
  r.Add<ClearEnemiesListNode, UpdateFireBlockedNode, GetPointFromEnemyPlayerNode>();
  r.Add<OpenFireNode, ReloadFirearmNode, MakeStrikeNode, KnockBackEnemyNode, SetFightModeNode>();
  r.Add<KeepDistanceToPointNode, MakeJumpNode, OpenDoorNode, UpdateEnemiesInfoNode>();
  r.Add<LookAtDirectionNode, LookAtFrontDirectionNode, LookAtMovementDirectionNode, LookAtPointDirectionNode>();
  // Actions and behaviour states, which are nodes, too.
  r.Add<TakeCoverAction, KeepShootingDistanceAction, KnockBackEnemyAction, RequestForSquadMemberAction,
        TakePreferredWeaponAction, TakeRangeWeaponAction, CanNotHitTargetConsideration>();
  // Only concrete classes are listed among actions and states. A shared base such as
  // AbstractAction isn't added in this function, though it has a description of its own.
  r.Add<HideFromGrenadeBehaviorState, IdentifyBehaviorState, InvestigateBehaviorState, RangeFightBehaviorState>();
  // Events, properties and nodes for the scripts of maps.
  r.Add<SpawnBotEventArgs, SpawnBotsInAreaEventArgs>();
  // The single property and the list are two separate types, and adding one doesn't add the other.
  r.Add<BotPresetIdProperty, ListBotPresetIdProperty>();
  // SpawnBotNodeDeprecated is still registered, so scripts that name it can still find it.
  // Removing the entry would take that away.
  r.Add<SpawnBotsNode, SpawnBotInAreaNode, SpawnBotNodeDeprecated, CalculateBotsCountNode>();
}

// Each call pairs a repository class with its interface, the class first. Both arguments are
// needed for a new repository, and swapping them would change their roles.
void RegisterRepositories(core::RepositoryList& repositories) {
  repositories.Add<AiBehaviorScriptDataRepository, IAiBehaviorScriptDataRepository>();
  repositories.Add<AISettingsDataRepository, IAISettingsDataRepository>();
  repositories.Add<AiSoundsSettingsDataRepository, IAiSoundsSettingsDataRepository>();
  repositories.Add<AiWeaponsSettingsDataRepository, IAiWeaponsSettingsDataRepository>();
  repositories.Add<BotEquipmentPresetDataRepository, IBotEquipmentPresetDataRepository>();
  repositories.Add<BotPresetDataRepository, IBotPresetDataRepository>();
  repositories.Add<BotRandomByCriteriaSettingsDataRepository, IBotRandomByCriteriaSettingsDataRepository>();
  repositories.Add<BotSpawnPointDataRepository, IBotSpawnPointDataRepository>();
}

// Each class declares its own variables in a static function, and this only calls them in turn. Of
// the ten, five are systems that RegisterSystems adds too and one is a node from RegisterTypes.
// AIUtils, AIAgentsManager, NavmeshManager and BotNameFactory are mentioned in this function
// alone, so nothing else here would reveal a missing call.
void RegisterConfigVars(core::ConfigVarManager& vars) {
  AIUtils::RegisterConfigVars(vars);
  AIAgentsManager::RegisterConfigVars(vars);
  NavmeshManager::RegisterConfigVars(vars);
  NavmeshQuerySystemBase::RegisterConfigVars(vars);
  AiInfluenceMapUpdateSystem::RegisterConfigVars(vars);
  AiSoundHandleSystem::RegisterConfigVars(vars);
  AiSpawnPointUpdateSystem::RegisterConfigVars(vars);
  SpawnBotsInAreaSystem::RegisterConfigVars(vars);
  UpdateSoundEventsNode::RegisterConfigVars(vars);
  BotNameFactory::RegisterConfigVars(vars);
}

// Adding a system here doesn't register its config variables. One that has some needs a line in
// RegisterConfigVars as well.
void RegisterSystems(engine::SystemRegistry& r) {
  // The groups come before the systems in the calls below. EndAiSimulationCommandBufferSystem
  // stands among them though it isn't named a group.
  r.Add<AiInitializationSystemGroup, AiSimulationSystemGroup, AiDataCollectingSystemGroup, AiDecisionMakingSystemGroup,
        AiEndSimulationSystemGroup, EndAiSimulationCommandBufferSystem, AiHandleDamageSystemGroup>();
  r.Add<AiAgentSpawnSystem, AiInputInitializationSystem, AiControllerStateUpdateSystem, AiBehaviorUpdateSystem,
        AiInputUpdateSystem, AiTerminateSystem>();
  // NavmeshQuerySystemBase is registered as a system itself, despite the Base in its name.
  r.Add<NavmeshQuerySystemBase, NavmeshGateSystem, AiInfluenceMapUpdateSystem>();
  // AiHandleDamageSystem and the AiHandleDamageSystemGroup added above are two different entries,
  // and both are needed.
  r.Add<AiCharacterInfoUpdateSystem, AiSightHandleSystem, AiLookingAtUpdateSystem, AiSoundHandleSystem,
        AiObjectsDetectionSystem, AiHandleDamageSystem>();
  r.Add<AiSpawnPointUpdateSystem, SpawnBotsInAreaSystem, AiCharacterSpawnSystem>();
}

}  // namespace ai
