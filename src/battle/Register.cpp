#include "battle/Register.h"

#include "battle/accounts/OfflineSessionAccountEquipmentRepository.h"
#include "battle/localization/LocalizationConstantsAsset.h"
#include "battle/modes/GameModesConfiguration.h"
#include "battle/modes/MapSettingsData.h"
#include "battle/scene/DisableAfter.h"
#include "battle/scene/FixedWorldRotation.h"
#include "battle/scene/NetworkAuthoring.h"
#include "battle/scenes/SceneDescription.h"
#include "battle/scripting/SessionServerScriptingManager.h"
#include "battle/scripting/WorldNodes.h"
#include "battle/session/BattleOperationHandlers.h"
#include "battle/session/BattleSession.h"
#include "battle/session/HandshakeSystems.h"
#include "battle/session/SessionEvents.h"
#include "battle/spawn/BareSpawns.h"
#include "battle/world/ActiveObjects.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

void RegisterTypes(engine::TypeRegistry& r) {
  r.Module("battle");
  r.Add<DisableAfter, FixedWorldRotation, FlatHierarchyTag>();
  r.Add<ConvertToClientServerEntityExtended, GhostSpawnerAuthoring, NetworkTemplateAuthoring, PlayerIdAuthoring,
        UnderPlayerControlTagAuthoring>();
  r.Add<LocalizationConstantsAsset, HudNotificationSettings, SceneDescriptionsContainer>();
  r.Add<MapSettingsData::MapScriptSettingsData, ReadyForBattleEventArgs>();
  r.Add<GetPointFromEntityNode, GetPointOnGroundNode>();
  r.Add<GoInBattleRequest, GoInBattleResponse, BattleFinishedMessage, ApplySelfKill, UpdateConfigVarsMessage>();
}

void RegisterConfigVars(core::ConfigVarManager& vars) {
  GameModesConfiguration::RegisterConfigVars(vars);
  SessionServerScriptingManager::RegisterConfigVars(vars);
  BattleSession::RegisterConfigVars(vars);
  UpdateConfigVarsMessageHandler::RegisterConfigVars(vars);
  OfflineSessionAccountEquipmentRepository::RegisterConfigVars(vars);
}

void RegisterSystems(engine::SystemRegistry& r) {
  r.Add<MapInfoResponseServerSystem, ReadyForBattleRequestServerSystem>();
  r.Add<ReadyForBattleResponseClientSystem, EscapeFromBattleMessageHandleSystem>();
  r.Add<BareSpawnPointSystem, BareCharacterSpawnSystem>();
}

void RegisterLayouts(engine::LayoutRegistry& layouts) {
  RegisterActiveObjectLayouts(layouts);
}

}  // namespace battle
