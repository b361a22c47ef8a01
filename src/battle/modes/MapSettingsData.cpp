/*
 * Binds the fields of a map's settings, and of the scripts nested in them, to the names that stand
 * for them in data.
 */
#include "battle/modes/MapSettingsData.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void MapSettingsData::Describe(engine::TypeBuilder<MapSettingsData>& t) {
  t.Field("MapId", &MapSettingsData::MapId);
  t.Field("MapName", &MapSettingsData::MapName);
  t.Field("Scripts", &MapSettingsData::Scripts);
}

void MapSettingsData::MapScriptSettingsData::Describe(engine::TypeBuilder<MapScriptSettingsData>& t) {
  // The nested record gets an id of its own, without the name of the outer one.
  t.TypeId("MapScriptSettingsData");
  t.Field("ActivateForEachPlayer", &MapScriptSettingsData::ActivateForEachPlayer);
  t.Field("Script", &MapScriptSettingsData::Script);
  t.Field("BlackboardProperties", &MapScriptSettingsData::BlackboardProperties);
  t.Field("Requirement", &MapScriptSettingsData::Requirement);
}

}  // namespace battle
