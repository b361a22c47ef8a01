/*
 * Describes the map settings and their nested records to the type system, field by field, and
 * finds a map's row by the name of its scene. The lookup goes through the rows that the base
 * repository holds.
 */
#include "meta/maps/MapSettingsData.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace meta {

void Describe(engine::TypeBuilder<MapSettingsData::ExitZoneAssignMode>& t) {
  t.Value("Default", MapSettingsData::ExitZoneAssignMode::Default);
  t.Value("NearestToSpawn", MapSettingsData::ExitZoneAssignMode::NearestToSpawn);
}

// Lists each data member of the struct, so a new member needs a line here too. The compiler checks
// the member pointer, but not the spelling of the string beside it.
void MapSettingsData::Describe(engine::TypeBuilder<MapSettingsData>& t) {
  t.Field("MapId", &MapSettingsData::MapId);
  t.Field("MapName", &MapSettingsData::MapName);
  t.Field("MainTimePhaseDuration", &MapSettingsData::MainTimePhaseDuration);
  t.Field("ExtraTimePhaseDuration", &MapSettingsData::ExtraTimePhaseDuration);
  t.Field("MaxExitZonesPerPlayer", &MapSettingsData::MaxExitZonesPerPlayer);
  t.Field("ExitZonesAssignMode", &MapSettingsData::ExitZonesAssignMode);
  t.Field("UnlockRequirements", &MapSettingsData::UnlockRequirements);
  t.Field("UnlockRequirementsMessage", &MapSettingsData::UnlockRequirementsMessage);
  t.Field("ShowOnGlobalMap", &MapSettingsData::ShowOnGlobalMap);
  t.Field("GlobalMapSettings", &MapSettingsData::GlobalMapSettings);
  t.Field("SpawnPointOverrides", &MapSettingsData::SpawnPointOverrides);
  t.Field("ExitZoneOverrides", &MapSettingsData::ExitZoneOverrides);
  t.Field("LocalizedName", &MapSettingsData::LocalizedName);
  t.Field("IconAtlasName", &MapSettingsData::IconAtlasName);
  t.Field("IconSpriteName", &MapSettingsData::IconSpriteName);
  t.Field("LockedShortText", &MapSettingsData::LockedShortText);
  t.Field("UnlockedShortText", &MapSettingsData::UnlockedShortText);
  t.Field("NavigationSystemConfiguration", &MapSettingsData::NavigationSystemConfiguration);
  t.Field("Scripts", &MapSettingsData::Scripts);
}

void MapSettingsData::GlobalMapSettingsData::Describe(engine::TypeBuilder<GlobalMapSettingsData>& t) {
  // The name for the global map; the map's own LocalizedName is a separate field of the outer
  // record.
  t.Field("LocalizedName", &GlobalMapSettingsData::LocalizedName);
  t.Field("Position", &GlobalMapSettingsData::Position);
  t.Field("IsAvailableInDemonstrationMode", &GlobalMapSettingsData::IsAvailableInDemonstrationMode);
  t.Field("IsAvailableOutOfDevelopmentMode", &GlobalMapSettingsData::IsAvailableOutOfDevelopmentMode);
  t.Field("ShowOnlyInEditor", &GlobalMapSettingsData::ShowOnlyInEditor);
}

void MapSettingsData::SpawnPointPresetData::Describe(engine::TypeBuilder<SpawnPointPresetData>& t) {
  t.Field("SpawnPointIds", &SpawnPointPresetData::SpawnPointIds);
  t.Field("UnlockRequirement", &SpawnPointPresetData::UnlockRequirement);
}

void MapSettingsData::ExitZonePresetData::Describe(engine::TypeBuilder<ExitZonePresetData>& t) {
  t.Field("ExitZoneIds", &ExitZonePresetData::ExitZoneIds);
  // Optional, so an absent limit can be told from a limit of 0.
  t.Field("MaxActiveExitZonesCount", &ExitZonePresetData::MaxActiveExitZonesCount);
  t.Field("UnlockRequirement", &ExitZonePresetData::UnlockRequirement);
}

void MapSettingsData::MapScriptSettingsData::Describe(engine::TypeBuilder<MapScriptSettingsData>& t) {
  t.TypeId("MapScriptSettingsData");
  t.Field("ActivateForEachPlayer", &MapScriptSettingsData::ActivateForEachPlayer);
  t.Field("Script", &MapScriptSettingsData::Script);
  // Pointers to an interface, so one list can mix properties of different kinds.
  t.Field("BlackboardProperties", &MapScriptSettingsData::BlackboardProperties);
  t.Field("Requirement", &MapScriptSettingsData::Requirement);
}

// Compares the exact name, with upper and lower case distinct, row by row. An unknown name gives
// null and not the row of kDefaultMapId. The repository still owns the result, so don't keep it
// longer than the rows.
const MapSettingsData* MapSettingsDataRepository::TryGetDataByMapName(std::string_view mapName) const {
  const Rows& rows = GetAllData();
  // The explicit return type matters: with a deduced one, the lambda would copy the string of each
  // row it looks at.
  const auto found = std::ranges::find(rows, mapName, [](const auto& row) -> std::string_view { return row->MapName; });
  return found == rows.end() ? nullptr : found->get();
}

}  // namespace meta
