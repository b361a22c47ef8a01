#pragma once

#include <cstdint>

#include "items/attributes/AttributeModificationsData.h"

namespace items {

struct OverweightSettingsData;

// What a load does to who carries it.
namespace AttributesFromEquipment {

// 0 for none, 1 light, 2 heavy, 3 fatal.
int32_t CalculateOverweightLevel(const OverweightSettingsData& settings, float carryingWeight,
                                 float carryingWeightLimit);
// Appends the sources of that level and those below, which grow with the weight up to the fatal one.
void GatherOverweightModificationSources(const OverweightSettingsData& settings,
                                         const IAttributeModificationsDataRepository& modifications,
                                         AttributeModificationsSourceGroup& sources, int32_t overweightLevel,
                                         float carryingWeight, float carryingWeightLimit);

}  // namespace AttributesFromEquipment
}  // namespace items
