#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/scripting/BlackboardParams.h"
#include "items/filters/IItemsFilter.h"

namespace battle {

// What a raid on a map is like.
struct MapSettingsData {
  ENGINE_RECORD(MapSettingsData)

  // A behaviour script that the server runs for the map.
  struct MapScriptSettingsData {
    ENGINE_RECORD(MapScriptSettingsData)
    bool ActivateForEachPlayer = false;  // else once, for the first player who meets the requirement
    core::UniqueId Script;
    std::vector<std::shared_ptr<const core::IBlackboardPropertySettings>> BlackboardProperties;
    items::ItemsFilterPtr Requirement;  // asked of what the player wears, and of the item that stands for the account
  };

  int32_t MapId = 0;
  std::string MapName;
  std::vector<MapScriptSettingsData> Scripts;

  int32_t GetId() const { return MapId; }
};

// By the ids of the scenes; -1 is for maps without settings of their own.
using IMapSettingsDataRepository = core::IMultiObjectDataRepository<MapSettingsData, int32_t>;

class MapSettingsDataRepository final : public core::MultiObjectDataRepository<MapSettingsData, int32_t> {
 public:
  std::string_view FilePath() const override { return "maps_settings.json"; }
};

}  // namespace battle
