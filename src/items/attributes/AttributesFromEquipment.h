#pragma once

#include <cstdint>
#include <span>

#include "items/attributes/AttributeModificationsData.h"

namespace items {

struct OverweightSettingsData;

// The changes to a character's attributes by the weight of its load and by damaged body parts.
namespace AttributesFromEquipment {

// Null when design data has no such row. `effectMultiplier` only applies to sources that can be multiplied.
AttributeModificationSourcePtr TryGetAttributeModificationSource(
    const IAttributeModificationsDataRepository& modifications, AttributeModificationId id, float effectMultiplier = 1);
// Null when that status of the body part has no effect, or none on an account with these items.
AttributeModificationSourcePtr TryGetBodyPartAttributeModificationSource(
    const IAttributeModificationsDataRepository& modifications, std::span<Item* const> items, int32_t bodyPartId,
    BodyPartStatus bodyPartStatus);
void ApplyBodyPartStatusModificationSources(const IAttributeModificationsDataRepository& modifications,
                                            std::span<Item* const> items, AttributeModificationsSourceGroup& sources,
                                            int32_t bodyPartId, BodyPartStatus bodyPartStatus);

// The degree of overweight: 0 for none, 1 light, 2 heavy, 3 fatal.
int32_t CalculateOverweightLevel(const OverweightSettingsData& settings, float carryingWeight,
                                 float carryingWeightLimit);
// For display: how far the weight is above the limit for light overweight; may be over 1.
float CalculateOverweightPercentage(const OverweightSettingsData& settings, float carryingWeight,
                                    float carryingWeightLimit);
// Appends the sources of that level and the levels below. Their effect grows with the weight, up to the fatal level.
void GatherOverweightModificationSources(const OverweightSettingsData& settings,
                                         const IAttributeModificationsDataRepository& modifications,
                                         AttributeModificationsSourceGroup& sources, int32_t overweightLevel,
                                         float carryingWeight, float carryingWeightLimit);

}  // namespace AttributesFromEquipment
}  // namespace items
