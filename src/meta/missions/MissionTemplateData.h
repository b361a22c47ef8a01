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
#include "items/model/IItemsFilter.h"
#include "items/resources/UnlockRequirement.h"
#include "meta/payments/Prices.h"

namespace meta {

// The task of a mission.
class IMissionType {
 public:
  ENGINE_INTERFACE(IMissionType)
};

// Returns items that a player has lost in a raid, unless another player has taken them.
class InsuranceMission final : public IMissionType {
 public:
  ENGINE_TYPE(InsuranceMission)

  struct InsuranceReturnSetting {
    ENGINE_RECORD(InsuranceReturnSetting)
    // For the first mission of a day, the second, and so on; later ones cost a part of the items' price.
    std::vector<std::shared_ptr<const IPrice>> FirstReturnsPriceOverride;
    float ItemsPriceCoefficient = 0;
    float DurationCoefficient = 0;
  };

  InsuranceMission();

  items::ItemsFilterPtr CompatibleItems;  // the items that are insured
  std::vector<core::LeveledWrapper<InsuranceReturnSetting>> ReturnSettings;
};

// Brings random items.
class RandomMission final : public IMissionType {
 public:
  ENGINE_TYPE(RandomMission)

  struct RandomReward {
    ENGINE_RECORD(RandomReward)
    float Chance = 0;
    int32_t RewardCount = 0;
    items::ItemsFilterPtr RewardFilter;  // for item templates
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
  items::BuiltLeveledShelterModule MainBuiltLeveledShelterModule;  // the shelter module that offers these missions
  items::LetterDescription LetterDescription;                      // of the letter with the reward
  int32_t MissionExpiresAfter = 0;                                 // seconds without being started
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
