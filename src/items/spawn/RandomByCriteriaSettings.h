#pragma once

#include <unordered_map>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/UniqueId.h"

namespace items {

// How much more often than others an item is chosen by ItemByCriteria.
struct RandomByCriteriaSettingsData {
  ENGINE_RECORD(RandomByCriteriaSettingsData)
  core::UniqueId ItemTemplateId;
  float WeightModifier = 0;

  const core::UniqueId& GetId() const { return ItemTemplateId; }
};

using RandomByCriteriaSettings = core::IMultiObjectDataRepository<RandomByCriteriaSettingsData, core::UniqueId>;

// The weights in the form that generators need.
std::unordered_map<core::UniqueId, float> GetWeightModifiers(const RandomByCriteriaSettings& settings);

// The settings for the loot in raids.
class IRandomByCriteriaSettingsDataRepository : public RandomByCriteriaSettings {};

class RandomByCriteriaSettingsDataRepository final
    : public core::MultiObjectDataRepository<RandomByCriteriaSettingsData, core::UniqueId,
                                             IRandomByCriteriaSettingsDataRepository> {
 public:
  std::string_view FilePath() const override { return "random_by_criteria_settings.json"; }
};

}  // namespace items
