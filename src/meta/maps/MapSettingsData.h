#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/scripting/BlackboardParams.h"
#include "core/values/DataRecords.h"
#include "core/values/LocalizedReference.h"
#include "items/model/IItemsFilter.h"

namespace meta {

// The settings for raids on a map, and for showing the map to players.
struct MapSettingsData {
  ENGINE_RECORD(MapSettingsData)

  static constexpr int32_t kDefaultMapId = -1;  // the settings for maps without a row of their own
  static constexpr int32_t kDefaultExitZonesPerPlayer = 2;

  enum class ExitZoneAssignMode : int32_t { Default = 0, NearestToSpawn = 1 };
  friend void Describe(engine::TypeBuilder<ExitZoneAssignMode>& t);

  // How the map is shown on the global map.
  struct GlobalMapSettingsData {
    ENGINE_RECORD(GlobalMapSettingsData)
    core::LocalizedReference LocalizedName;
    core::Vector3Data Position;
    bool IsAvailableInDemonstrationMode = false;
    bool IsAvailableOutOfDevelopmentMode = false;
    bool ShowOnlyInEditor = false;
  };

  // Replaces all spawn points for players whose items match.
  struct SpawnPointPresetData {
    ENGINE_RECORD(SpawnPointPresetData)
    std::vector<int32_t> SpawnPointIds;
    items::ItemsFilterPtr UnlockRequirement;
  };

  // Replaces all exits for players whose items match.
  struct ExitZonePresetData {
    ENGINE_RECORD(ExitZonePresetData)
    std::vector<int32_t> ExitZoneIds;
    std::optional<int32_t> MaxActiveExitZonesCount;
    items::ItemsFilterPtr UnlockRequirement;
  };

  // A behaviour script that the server runs for the map.
  struct MapScriptSettingsData {
    ENGINE_RECORD(MapScriptSettingsData)
    bool ActivateForEachPlayer = false;  // false: runs once, for the first player who meets the requirement
    core::UniqueId Script;
    std::vector<std::shared_ptr<const core::IBlackboardPropertySettings>> BlackboardProperties;
    items::ItemsFilterPtr Requirement;  // for the player's equipped items and the account item
  };

  int32_t MapId = 0;
  std::string MapName;              // the name of its scene
  float MainTimePhaseDuration = 0;  // this and the next are in seconds
  float ExtraTimePhaseDuration = 0;
  int32_t MaxExitZonesPerPlayer = kDefaultExitZonesPerPlayer;
  ExitZoneAssignMode ExitZonesAssignMode = ExitZoneAssignMode::Default;
  items::ItemsFilterPtr UnlockRequirements;  // for the account item
  core::LocalizedReference UnlockRequirementsMessage;
  bool ShowOnGlobalMap = false;
  GlobalMapSettingsData GlobalMapSettings;
  std::vector<SpawnPointPresetData> SpawnPointOverrides;  // the first match is used, also for exits
  std::vector<ExitZonePresetData> ExitZoneOverrides;
  core::LocalizedReference LocalizedName;
  std::string IconAtlasName;
  std::string IconSpriteName;
  core::LocalizedReference LockedShortText;
  core::LocalizedReference UnlockedShortText;
  std::string NavigationSystemConfiguration;
  std::vector<MapScriptSettingsData> Scripts;

  int32_t GetId() const { return MapId; }
};

class IMapSettingsDataRepository : public core::IMultiObjectDataRepository<MapSettingsData, int32_t> {
 public:
  // The first map whose scene has that name; null when there is none.
  virtual const MapSettingsData* TryGetDataByMapName(std::string_view mapName) const = 0;
};

class MapSettingsDataRepository final
    : public core::MultiObjectDataRepository<MapSettingsData, int32_t, IMapSettingsDataRepository> {
 public:
  std::string_view FilePath() const override { return "maps_settings.json"; }
  const MapSettingsData* TryGetDataByMapName(std::string_view mapName) const override;
};

}  // namespace meta
