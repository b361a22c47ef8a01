#pragma once

#include <cstdint>
#include <span>

#include "items/attributes/AttributeModificationsData.h"

namespace items {

struct OverweightSettingsData;

// What a load does to who carries it, and what is wrong with hurt parts of the body.
namespace AttributesFromEquipment {

// Null when there is no such row. What can grow has grown so much.
AttributeModificationSourcePtr TryGetAttributeModificationSource(
    const IAttributeModificationsDataRepository& modifications, AttributeModificationId id, float effectMultiplier = 1);
// Null when nothing is wrong with a part of that status, or nothing that concerns an account with such items.
AttributeModificationSourcePtr TryGetBodyPartAttributeModificationSource(
    const IAttributeModificationsDataRepository& modifications, std::span<Item* const> items, int32_t bodyPartId,
    BodyPartStatus bodyPartStatus);
void ApplyBodyPartStatusModificationSources(const IAttributeModificationsDataRepository& modifications,
                                            std::span<Item* const> items, AttributeModificationsSourceGroup& sources,
                                            int32_t bodyPartId, BodyPartStatus bodyPartStatus);

// 0 for none, 1 light, 2 heavy, 3 fatal.
int32_t CalculateOverweightLevel(const OverweightSettingsData& settings, float carryingWeight,
                                 float carryingWeightLimit);
// For display: how far the weight is above the first limit; may be over 1.
float CalculateOverweightPercentage(const OverweightSettingsData& settings, float carryingWeight,
                                    float carryingWeightLimit);
// Appends the sources of that level and those below, which grow with the weight up to the fatal one.
void GatherOverweightModificationSources(const OverweightSettingsData& settings,
                                         const IAttributeModificationsDataRepository& modifications,
                                         AttributeModificationsSourceGroup& sources, int32_t overweightLevel,
                                         float carryingWeight, float carryingWeightLimit);

}  // namespace AttributesFromEquipment
}  // namespace items
