#include "items/attributes/AttributesFromEquipment.h"

#include <algorithm>

#include "items/data/GameplayConstantsData.h"

namespace items::AttributesFromEquipment {

int32_t CalculateOverweightLevel(const OverweightSettingsData& settings, float carryingWeight,
                                 float carryingWeightLimit) {
  if (carryingWeight < settings.LightOverweightPercentage * carryingWeightLimit) return 0;
  if (carryingWeight < settings.HeavyOverweightPercentage * carryingWeightLimit) return 1;
  return carryingWeight < settings.FatalOverweightPercentage * carryingWeightLimit ? 2 : 3;
}

void GatherOverweightModificationSources(const OverweightSettingsData& settings,
                                         const IAttributeModificationsDataRepository& modifications,
                                         AttributeModificationsSourceGroup& sources, int32_t overweightLevel,
                                         float carryingWeight, float carryingWeightLimit) {
  const float light = settings.LightOverweightPercentage * carryingWeightLimit;
  const float span = settings.FatalOverweightPercentage * carryingWeightLimit - light;
  const float effect = span == 0 ? 1 : std::clamp((carryingWeight - light) / span, 0.0f, 1.0f);
  using enum AttributeModificationId;
  for (const AttributeModificationId id : {LightOverweight, HeavyOverweight, FatalOverweight}) {
    if (static_cast<int32_t>(id) > overweightLevel) break;
    const AttributeModificationsData* data = modifications.TryGetData(static_cast<int32_t>(id));
    if (data) sources.push_back(WithMultiplier(data->ModificationSource, effect));
  }
}

}  // namespace items::AttributesFromEquipment
