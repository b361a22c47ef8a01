/*
 * Registers what the raid side of `battle` adds to the program: types, repositories, config
 * variables, systems, layouts and replica templates. Each function fills the registry or world
 * that the caller passes in, keeps no state of its own, and also calls its counterpart of the
 * rules library. That call comes first except in RegisterSystems, where three systems have to go
 * in ahead of it.
 */
#include "battle/raid/Register.h"

#include "battle/raid/PlayerResultsSystem.h"
#include "battle/raid/ServerBattleStateSystem.h"
#include "battle/raid/debug/NetworkDebugObject.h"
#include "battle/raid/debug/NetworkDebugObjectController.h"
#include "battle/raid/debug/NetworkDebugObjectSystems.h"
#include "battle/raid/experience/ServerExperienceManager.h"
#include "battle/raid/experience/ServerExperienceProgressSystem.h"
#include "battle/raid/loot/DroppedItemSpawnPointAuthoring.h"
#include "battle/raid/loot/DroppedItemSpawnPointManager.h"
#include "battle/raid/loot/DroppedItemSpawnPointSystem.h"
#include "battle/raid/loot/ItemSpawnPointData.h"
#include "battle/raid/scripting/ActivateExitZoneNode.h"
#include "battle/raid/scripting/CheckInteractiveObjectStateNode.h"
#include "battle/raid/scripting/DamageNodes.h"
#include "battle/raid/scripting/ItemNodes.h"
#include "battle/raid/scripting/MarkerNodes.h"
#include "battle/raid/scripting/QuestNodes.h"
#include "battle/raid/scripting/SessionNodes.h"
#include "battle/raid/scripting/SessionServerScriptingManager.h"
#include "battle/raid/scripting/WorldNodes.h"
#include "battle/raid/spawn/HandlePlayerSpawnSystem.h"
#include "battle/raid/spawn/SpawnPointAuthoring.h"
#include "battle/raid/spawn/SpawnPointUpdateSystem.h"
#include "battle/raid/spawn/WayPointAuthoring.h"
#include "battle/raid/tutorial/TutorialObjects.h"
#include "battle/rules/Register.h"
#include "core/data/RepositoryList.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

void RegisterTypes(engine::TypeRegistry& r) {
  RegisterRulesTypes(r);
  // Set after the rules types are registered and before the first Add here, so the types below are
  // added under this module and those of the rules are not.
  r.Module("battle");
  r.Add<TutorialActivatedObject, TutorialCubeForLookingAtAuthoring, PistolBlockingShapeTagAuthoring>();
  r.Add<SpawnPointAuthoring, WayPointAuthoring>();
  r.Add<DroppedItemSpawnPointAuthoring, ItemSpawnPointGroupAuthoring, DroppedItemAuthoring,
        OverrideInteractionColliderAuthoring, InEditorDroppedItemSpawnAuthoring>();
  r.Add<NetworkDebugObjectController>();
  r.Add<GetPointFromEntityNode, GetPointOnGroundNode>();
  r.Add<CheckQuestObjectiveCompleteNode>();
  r.Add<ActivateAttentionMarkerNode, ActivateWaypointNode, ActivateExitZoneAttentionMarkerNode,
        ActivateItemAttentionMarketNode, ActivateLocationAttentionMarkerNode, ActivateSceneObjectAttentionMarkerNode>();
  r.Add<CheckBattleSessionTimeLeftNode, CheckGameModePhaseStartedNode, CheckPlayerLocationStateNode,
        CheckPlayersCountNode, CheckInteractiveObjectStateNode, ActivateExitZoneNode, ApplyDamageNode,
        CreateDamageZoneNode>();
  r.Add<CheckPlayerHasItemNode, CheckUnlockRequirementsNode, GetItemIdFromEquipmentNode, GetItemIdFromMapItemsNode,
        GetItemIdFromLocationItemsNode, GetItemIdFromSceneObjectId, SetOwnedItemConditionNode, SpawnItemNode>();
}

void RegisterRepositories(core::RepositoryList& repositories) {
  RegisterRulesRepositories(repositories);
  // Each call names the repository class first and then the interface that it is registered under.
  repositories.Add<ItemSpawnPointDataRepository, IItemSpawnPointDataRepository>();
  repositories.Add<ItemSpawnPointGroupDataRepository, IItemSpawnPointGroupDataRepository>();
  repositories.Add<DroppedItemSpawnPointDataRepository, IDroppedItemSpawnPointDataRepository>();
  repositories.Add<DroppedItemSpawnPointGroupDataRepository, IDroppedItemSpawnPointGroupDataRepository>();
}

void RegisterConfigVars(core::ConfigVarManager& vars) {
  RegisterRulesConfigVars(vars);
  HandlePlayerSpawnSystem::RegisterConfigVars(vars);
  SpawnPointUpdateSystem::RegisterConfigVars(vars);
  // ServerBattleStateSystem keeps the pointer to its variable in its own source file and later
  // reads it without a null check, so this function has to run before a player joins a raid.
  ServerBattleStateSystem::RegisterConfigVars(vars);
  PlayerResultsSystem::RegisterConfigVars(vars);
  ServerExperienceManager::RegisterConfigVars(vars);
  SessionServerScriptingManager::RegisterConfigVars(vars);
  DroppedItemSpawnPointManager::RegisterConfigVars(vars);
  DroppedItemSpawnPointSystem::RegisterConfigVars(vars);
}

// ServerBattleStateSystem is not added here: its Place marks it as ByHand, and its constructor
// needs the services of one particular raid.
void RegisterSystems(engine::SystemRegistry& r) {
  // Registered first, these run right after the system that they name in Place.
  r.Add<SpawnPointUpdateSystem, HandlePlayerSpawnSystem, DroppedItemSpawnPointSystem>();
  // Moving this call above the Add before it would change the order of registration, and with it
  // where those three systems run.
  RegisterRulesSystems(r);
  r.Add<NetworkDebugObjectSystemGroup, NetworkDebugObjectServerSystem, NetworkDebugObjectClientSystem>();
  r.Add<ProgressSystemGroup, ServerExperienceProgressSystemGroup, ServerExperienceProgressSystem>();
}

void RegisterLayouts(engine::LayoutRegistry& layouts) {
  // The layouts of the debug object have to be registered by the time AddReplicaTemplates adds its
  // template to a world.
  RegisterRulesLayouts(layouts);
  RegisterNetworkDebugLayouts(layouts);
}

void AddReplicaTemplates(engine::World& world) {
  // Works on one world, unlike the functions above, which fill registries; each world that
  // replicates these entities needs its own call.
  AddRulesReplicaTemplates(world);
  AddNetworkDebugObjectTemplate(world);
}

}  // namespace battle
