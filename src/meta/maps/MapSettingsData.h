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
#include "items/filters/IItemsFilter.h"

namespace meta {

// What a raid on a map is like, and how the map is offered to players.
struct MapSettingsData {
  ENGINE_RECORD(MapSettingsData)

  static constexpr int32_t kDefaultMapId = -1;  // no map: these settings are for maps without their own
  static constexpr int32_t kDefaultExitZonesPerPlayer = 2;

  enum class ExitZoneAssignMode : int32_t { Default = 0, NearestToSpawn = 1 };
  friend void Describe(engine::TypeBuilder<ExitZoneAssignMode>& t);

  // The map's place on the global map.
  struct GlobalMapSettingsData {
    ENGINE_RECORD(GlobalMapSettingsData)
    core::LocalizedReference LocalizedName;
    core::Vector3Data Position;
    bool IsAvailableInDemonstrationMode = false;
    bool IsAvailableOutOfDevelopmentMode = false;
    bool ShowOnlyInEditor = false;
  };

  // Spawn points for those whose items fit, in place of all others.
  struct SpawnPointPresetData {
    ENGINE_RECORD(SpawnPointPresetData)
    std::vector<int32_t> SpawnPointIds;
    items::ItemsFilterPtr UnlockRequirement;
  };

  // The same for exits.
  struct ExitZonePresetData {
    ENGINE_RECORD(ExitZonePresetData)
    std::vector<int32_t> ExitZoneIds;
    std::optional<int32_t> MaxActiveExitZonesCount;
    items::ItemsFilterPtr UnlockRequirement;
  };

  // A behaviour script that the server runs for the map.
  struct MapScriptSettingsData {
    ENGINE_RECORD(MapScriptSettingsData)
    bool ActivateForEachPlayer = false;  // else once, for the first player who meets the requirement
    core::UniqueId Script;
    std::vector<std::shared_ptr<const core::IBlackboardPropertySettings>> BlackboardProperties;
    items::ItemsFilterPtr Requirement;  // asked of what the player wears, and of the item that stands for the account
  };

  int32_t MapId = 0;
  std::string MapName;              // of its scene
  float MainTimePhaseDuration = 0;  // seconds, as the next one
  float ExtraTimePhaseDuration = 0;
  int32_t MaxExitZonesPerPlayer = kDefaultExitZonesPerPlayer;
  ExitZoneAssignMode ExitZonesAssignMode = ExitZoneAssignMode::Default;
  items::ItemsFilterPtr UnlockRequirements;  // asked of the item that stands for the account
  core::LocalizedReference UnlockRequirementsMessage;
  bool ShowOnGlobalMap = false;
  GlobalMapSettingsData GlobalMapSettings;
  std::vector<SpawnPointPresetData> SpawnPointOverrides;  // the first that fits counts, here and below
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
