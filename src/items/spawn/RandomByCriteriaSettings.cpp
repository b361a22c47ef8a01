/*
 * Turns the settings rows into the map that GenerateContext takes as WeightModifiers.
 */
#include "items/spawn/RandomByCriteriaSettings.h"

#include "engine/types/TypeBuilder.h"

namespace items {

std::unordered_map<core::UniqueId, float> GetWeightModifiers(const RandomByCriteriaSettings& settings) {
  std::unordered_map<core::UniqueId, float> modifiers;
  // If a template were listed twice, the later row would win. A modifier of 0 excludes a template
  // while another match has a positive weight.
  for (const auto& row : settings.GetAllData()) modifiers[row->ItemTemplateId] = row->WeightModifier;
  return modifiers;
}

void RandomByCriteriaSettingsData::Describe(engine::TypeBuilder<RandomByCriteriaSettingsData>& t) {
  t.Field("ItemTemplateId", &RandomByCriteriaSettingsData::ItemTemplateId);
  t.Field("WeightModifier", &RandomByCriteriaSettingsData::WeightModifier);
}

}  // namespace items
