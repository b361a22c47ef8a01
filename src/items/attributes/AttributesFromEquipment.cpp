/*
 * Turns a character's load and damaged body parts into sources of attribute changes, found in
 * design data and appended to a group that the caller passes in. The functions keep no state of
 * their own. For load, the level from CalculateOverweightLevel goes into
 * GatherOverweightModificationSources along with the same weight and limit: the level picks the
 * rows, the weight their strength. For body parts, a combined status is split into single ones,
 * and each is looked up by itself.
 */
#include "items/attributes/AttributesFromEquipment.h"

#include <algorithm>

#include "items/data/GameplayConstantsData.h"
#include "items/model/Requirement.h"

namespace items::AttributesFromEquipment {

AttributeModificationSourcePtr TryGetAttributeModificationSource(
    const IAttributeModificationsDataRepository& modifications, AttributeModificationId id, float effectMultiplier) {
  // The number behind the enumerator is the row's key, so the two have to stay in step.
  const AttributeModificationsData* data = modifications.TryGetData(static_cast<int32_t>(id));
  return data ? WithMultiplier(data->ModificationSource, effectMultiplier) : nullptr;
}

AttributeModificationSourcePtr TryGetBodyPartAttributeModificationSource(
    const IAttributeModificationsDataRepository& modifications, std::span<Item* const> items, int32_t bodyPartId,
    BodyPartStatus bodyPartStatus) {
  // The first row that fits wins. A row with an unmet requirement does not end the search, so
  // several rows can serve the same part and status for different accounts.
  for (const auto& data : modifications.GetAllData()) {
    const auto* source = engine::As<BodyPartAttributeModificationsSource>(data->ModificationSource.get());
    // Status is compared for equality, so a combination of statuses would not match a row for one
    // of them.
    if (!source || source->BodyPartId != bodyPartId || source->Status != bodyPartStatus) continue;
    if (IsMet(data->UnlockRequirement, items)) return data->ModificationSource;
  }
  return nullptr;
}

void ApplyBodyPartStatusModificationSources(const IAttributeModificationsDataRepository& modifications,
                                            std::span<Item* const> items, AttributeModificationsSourceGroup& sources,
                                            int32_t bodyPartId, BodyPartStatus bodyPartStatus) {
  using enum BodyPartStatus;
  // A part that is both Leaking and Jammed can add two sources, in the order of this list.
  for (const BodyPartStatus status : {Leaking, Disabled, Jammed}) {
    if (!HasStatus(bodyPartStatus, status)) continue;
    if (auto source = TryGetBodyPartAttributeModificationSource(modifications, items, bodyPartId, status))
      sources.push_back(std::move(source));
  }
}

// The excess is divided by the whole fatal weight. With a limit of 50, light at 0.5 and fatal at
// 1, a weight of 40 gives (40 - 25) / 50 = 0.3.
float CalculateOverweightPercentage(const OverweightSettingsData& settings, float carryingWeight,
                                    float carryingWeightLimit) {
  const float light = settings.LightOverweightPercentage * carryingWeightLimit;
  return carryingWeight > light ? (carryingWeight - light) / (settings.FatalOverweightPercentage * carryingWeightLimit)
                                : 0;
}

// Each threshold belongs to the higher level. With a limit of 50 and settings of 0.5, 0.8 and 1, a
// weight of 24 gives 0, 30 gives 1, 45 gives 2 and 50 gives 3. The tests rely on thresholds that
// ascend.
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
  // Runs from 0 at the light weight to 1 at the fatal one: with 25 and 50, a weight of 40 gives 15
  // / 25 = 0.6. Equal thresholds or a limit of 0 make the span 0, and the full effect then avoids
  // the division.
  const float effect = span == 0 ? 1 : std::clamp((carryingWeight - light) / span, 0.0f, 1.0f);
  using enum AttributeModificationId;
  for (const AttributeModificationId id : {LightOverweight, HeavyOverweight, FatalOverweight}) {
    // Ids are compared with the level directly, and stopping at the first higher one needs the
    // list in ascending order.
    if (static_cast<int32_t>(id) > overweightLevel) break;
    // A level without a row is skipped, so no null gets into the group.
    if (auto source = TryGetAttributeModificationSource(modifications, id, effect))
      sources.push_back(std::move(source));
  }
}

}  // namespace items::AttributesFromEquipment
