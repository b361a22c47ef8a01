#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "items/model/IItemsFilter.h"

namespace meta {

// How long players wait for a raid on a map.
struct MatchmakingMapSettingsData {
  ENGINE_RECORD(MatchmakingMapSettingsData)

  struct NonBotPlayersCount {
    ENGINE_RECORD(NonBotPlayersCount)
  };

  // A rule for the waiting time. The first rule whose requirement accepts the account's items is used.
  struct WaitDuration {
    ENGINE_RECORD(WaitDuration)
    float MinWaitInQueueDuration = 0;  // seconds
    float MaxWaitInQueueDuration = 0;
    items::ItemsFilterPtr UnlockRequirement;
  };

  const std::string& GetId() const { return MapName; }

  std::string MapName;
  std::vector<NonBotPlayersCount> NonBotPlayersCounts;
  std::vector<WaitDuration> WaitDurations;
};

using IMatchmakingMapSettingsDataRepository = core::IMultiObjectDataRepository<MatchmakingMapSettingsData, std::string>;

class MatchmakingMapSettingsDataRepository final
    : public core::MultiObjectDataRepository<MatchmakingMapSettingsData, std::string> {
 public:
  std::string_view FilePath() const override { return "matchmaking_map_settings.json"; }
};

}  // namespace meta
