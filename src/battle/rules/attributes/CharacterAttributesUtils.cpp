/*
 * Rebuilds three of a character's modifier groups: from equipment, from weapon ergonomics and from
 * overweight. Each function empties its own group before it fills it, so a call replaces the
 * earlier result and leaves the other groups alone. The ergonomics and overweight functions also
 * read current values from the attribute host, so the order in which callers use them matters.
 */
#include "battle/rules/attributes/CharacterAttributesUtils.h"

#include <algorithm>

#include "items/attributes/AttributesFromEquipment.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/EquipmentUtils.h"
#include "meta/attributes/AttributeModificationsUtils.h"

namespace battle::CharacterAttributesUtils {

using items::AttributeId;

void UpdateModificationsFromEquipment(const items::Equipment& equipment, CharacterAttributes& attributes) {
  attributes.EquipmentModifiers.clear();
  meta::AttributeModificationsUtils::GatherEquipmentModificationSources(attributes.EquipmentModifiers, equipment);
}

void UpdateModificationsFromErgonomics(const items::IAttributeModificationsDataRepository& modifications,
                                       CharacterAttributes& attributes) {
  attributes.WeaponErgonomicsModifiers.clear();
  const auto ergonomics = attributes.AttributeHost.TryGetFloatValue(AttributeId::WeaponErgonomics);
  // Returning after the clear leaves the group empty, so a character without this attribute keeps
  // no old ergonomics modifiers.
  if (!ergonomics) return;
  if (auto source = items::AttributesFromEquipment::TryGetAttributeModificationSource(
          modifications, items::AttributeModificationId::WeaponErgonomics, *ergonomics))
    attributes.WeaponErgonomicsModifiers.push_back(std::move(source));
}

bool UpdateModificationsFromOverweight(const items::OverweightSettingsData& settings,
                                       const items::IAttributeModificationsDataRepository& modifications,
                                       const items::Equipment& equipment, CharacterAttributes& attributes,
                                       CharacterOverweightState& overweightState) {
  using namespace items::AttributesFromEquipment;
  attributes.OverweightModifiers.clear();
  const float weight = items::EquipmentUtils::CalculateOverallWeight(equipment);
  // A character without the attribute gets a limit of 1, not 0.
  const float limit = attributes.AttributeHost.TryGetFloatValue(AttributeId::CarryingWeightLimit).value_or(1);
  const int32_t level = CalculateOverweightLevel(settings, weight, limit);
  GatherOverweightModificationSources(settings, modifications, attributes.OverweightModifiers, level, weight, limit);

  // From level 1 on, every call reports a change, because the modifiers are gathered from weight
  // and limit too and may differ within a level. Going from 2 to 2 or from 1 to 0 gives true, from
  // 0 to 0 false.
  const bool isChanged = level >= 1 || level != overweightState.OverweightLevel;
  overweightState.OverweightLevel = level;
  // Only the stored share is clamped: 1.3 is kept as 1. The level above comes from the unclamped
  // weight and limit.
  overweightState.OverweightPercentage = std::clamp(CalculateOverweightPercentage(settings, weight, limit), 0.0f, 1.0f);
  overweightState.CarryingWeight = weight;
  overweightState.CarryingWeightLimit = limit;
  return isChanged;
}

}  // namespace battle::CharacterAttributesUtils
