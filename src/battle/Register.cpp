#include "battle/Register.h"

#include "battle/localization/LocalizationConstantsAsset.h"
#include "battle/modes/GameModesConfiguration.h"
#include "battle/modes/MapSettingsData.h"
#include "battle/scene/DisableAfter.h"
#include "battle/scene/FixedWorldRotation.h"
#include "battle/scenes/SceneDescription.h"
#include "battle/scripting/SessionServerScriptingManager.h"
#include "battle/scripting/WorldNodes.h"
#include "battle/session/SessionEvents.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

void RegisterTypes(engine::TypeRegistry& r) {
  r.Module("battle");
  r.Add<DisableAfter, FixedWorldRotation, FlatHierarchyTag>();
  r.Add<LocalizationConstantsAsset, HudNotificationSettings, SceneDescriptionsContainer>();
  r.Add<MapSettingsData::MapScriptSettingsData, ReadyForBattleEventArgs>();
  r.Add<GetPointFromEntityNode, GetPointOnGroundNode>();
}

void RegisterConfigVars(core::ConfigVarManager& vars) {
  GameModesConfiguration::RegisterConfigVars(vars);
  SessionServerScriptingManager::RegisterConfigVars(vars);
}

}  // namespace battle
