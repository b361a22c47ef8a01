#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"

// Counts the activities of a player in a raid that earn experience.
namespace battle {

struct ItemExperienceData {
  float PickUpExperience = 0;
  float TakeOutExperience = 0;
  int32_t Quantity = 0;
};

// How often items were used: by their template, and by the template of the second item, used in or on the first.
struct ItemUsageData {
  engine::OrderedMap<core::UniqueId, engine::OrderedMap<core::UniqueId, int32_t>> Statistics;

  // Returns the new count.
  int32_t AddItemUsageStatistics(const core::UniqueId& itemTemplateId, const core::UniqueId& subItemTemplateId,
                                 int32_t count);
};

struct PlayerSessionStatistics {
  // By the ids of the items. Items that the player had from the beginning have an entry of zeros.
  engine::OrderedMap<core::UniqueId, ItemExperienceData> ItemsPickedUpExperience;
  engine::OrderedMap<core::UniqueId, ItemExperienceData> ItemsTookOutExperience;
  std::vector<int32_t> AIPlayersKilledExperience;
  std::vector<int32_t> HumanPlayersKilledLevel;
  double PlayerJoinTime = 0;  // of the frame clock, in seconds
  float SprintTime = 0;
  float HealthRestoreCount = 0;
  int32_t JammedRestoreCount = 0;
  int32_t DisabledRestoreCount = 0;
  int32_t LeakingRestoreCount = 0;
  int32_t JammedCauseCount = 0;
  int32_t DisabledCauseCount = 0;
  int32_t LeakingCauseCount = 0;
  int32_t ItemsInspectedCount = 0;
  ItemUsageData ItemUsageStatistics;
};

}  // namespace battle
