#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/LeveledWrapper.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "items/data/LetterDescription.h"
#include "items/filters/IItemsFilter.h"
#include "items/resources/UnlockRequirement.h"
#include "meta/payments/Prices.h"

namespace meta {

// What a mission is about.
class IMissionType {
 public:
  ENGINE_INTERFACE(IMissionType)
};

// Brings back what a player has lost in a raid and nobody else has taken.
class InsuranceMission final : public IMissionType {
 public:
  ENGINE_TYPE(InsuranceMission)

  struct InsuranceReturnSetting {
    ENGINE_RECORD(InsuranceReturnSetting)
    // Of the first time in a day, the second, and so on; then the price of the items holds.
    std::vector<std::shared_ptr<const IPrice>> FirstReturnsPriceOverride;
    float ItemsPriceCoefficient = 0;
    float DurationCoefficient = 0;
  };

  InsuranceMission();

  items::ItemsFilterPtr CompatibleItems;  // those that are insured
  std::vector<core::LeveledWrapper<InsuranceReturnSetting>> ReturnSettings;
};

// Brings something back, as chance will have it.
class RandomMission final : public IMissionType {
 public:
  ENGINE_TYPE(RandomMission)

  struct RandomReward {
    ENGINE_RECORD(RandomReward)
    float Chance = 0;
    int32_t RewardCount = 0;
    items::ItemsFilterPtr RewardFilter;  // of item templates
  };

  int32_t SimultaneousMissionsCount = 0;
  std::vector<RandomReward> RandomRewards;
  std::vector<int32_t> SpawnMapIds;
};

struct MissionTemplateData {
  ENGINE_RECORD(MissionTemplateData)
  core::UniqueId Id;
  core::LocalizedReference LocalizedName;
  core::LocalizedReference LocalizedDescription;
  items::BuiltLeveledShelterModule MainBuiltLeveledShelterModule;  // sends people on these missions
  items::LetterDescription LetterDescription;                      // brings the reward
  int32_t MissionExpiresAfter = 0;                                 // seconds, when nobody starts it
  int32_t RequiredUnitsCount = 0;
  float BaseDuration = 0;  // seconds
  std::optional<items::UnlockRequirement> UnlockRequirement;
  std::shared_ptr<const IMissionType> MissionType;

  const core::UniqueId& GetId() const { return Id; }
};

using IMissionTemplateDataRepository = core::IMultiObjectDataRepository<MissionTemplateData, core::UniqueId>;

class MissionTemplateDataRepository final
    : public core::MultiObjectDataRepository<MissionTemplateData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "mission_templates.json"; }
};

}  // namespace meta
