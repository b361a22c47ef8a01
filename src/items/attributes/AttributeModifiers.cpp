/*
 * Translates each kind of modifier into the common properties that AttributeModificationHost sums
 * up. TryGetProperties filters by attribute and type, then calls the GetProperties of the concrete
 * class, which fills just the fields that it needs. The remaining fields keep their defaults.
 */
#include "items/attributes/AttributeModifiers.h"

#include "engine/types/TypeBuilder.h"

namespace items {

std::optional<AttributeModificationProperties> BaseAttributeModifier::TryGetProperties(
    items::AttributeId attributeId, AttributeType attributeType) const {
  // A modifier for the right attribute but the wrong type is skipped without a log entry.
  if (attributeId != AttributeId || attributeType != GetAttributeType()) return std::nullopt;
  return GetProperties();
}

AttributeModificationProperties AttributeAbsoluteModifier::GetProperties() const {
  // An early change is scaled by the relative ones, a late one is not: with a base of 10, +5 and
  // an increase of 0.2, early gives 18 and late gives 17.
  if (ApplyBeforeRelativeModifiers) return {.EarlyAbsoluteModifiers = AbsoluteChange};
  return {.LateAbsoluteModifiers = AbsoluteChange};
}

AttributeModificationProperties AttributeRelativeModifier::GetProperties() const {
  // Increases and decreases go to separate fields because they are combined differently. A change
  // of 0 lands among the decreases, where its factor of 1 + 0 has no effect.
  if (RelativeChange > 0) return {.RelativeIncreaseModifiers = RelativeChange};
  return {.RelativeDecreaseModifiers = RelativeChange};
}

AttributeModificationProperties AttributeOverwriteModifier::GetProperties() const {
  // The priority must be above 0, or the calculation ignores the value.
  return {.OverwritePriority = static_cast<float>(Priority), .OverwriteFloatModifier = Value};
}

AttributeModificationProperties AttributeSwitchModifier::GetProperties() const {
  // Follows the same priority rule as the number overwrite, but fills the boolean field.
  return {.OverwritePriority = static_cast<float>(Priority), .OverwriteBooleanModifier = Value};
}

void AttributeAbsoluteModifier::Describe(engine::TypeBuilder<AttributeAbsoluteModifier>& t) {
  t.TypeId("AttributeAbsoluteModifier").Implements<IAttributeModifier>();
  t.Field("AttributeId", &AttributeAbsoluteModifier::AttributeId);
  t.Field("AbsoluteChange", &AttributeAbsoluteModifier::AbsoluteChange);
  t.Field("ApplyBeforeRelativeModifiers", &AttributeAbsoluteModifier::ApplyBeforeRelativeModifiers);
}

void AttributeRelativeModifier::Describe(engine::TypeBuilder<AttributeRelativeModifier>& t) {
  t.TypeId("AttributeRelativeModifier").Implements<IAttributeModifier>();
  t.Field("AttributeId", &AttributeRelativeModifier::AttributeId);
  t.Field("RelativeChange", &AttributeRelativeModifier::RelativeChange);
}

void AttributeOverwriteModifier::Describe(engine::TypeBuilder<AttributeOverwriteModifier>& t) {
  t.TypeId("AttributeOverwriteModifier").Implements<IAttributeModifier>();
  t.Field("AttributeId", &AttributeOverwriteModifier::AttributeId);
  t.Field("Value", &AttributeOverwriteModifier::Value);
  t.Field("Priority", &AttributeOverwriteModifier::Priority);
}

// The type id tells this class from the other modifiers that implement the same interface, so it
// must stay unique among them.
void AttributeSwitchModifier::Describe(engine::TypeBuilder<AttributeSwitchModifier>& t) {
  t.TypeId("AttributeSwitchModifier").Implements<IAttributeModifier>();
  t.Field("AttributeId", &AttributeSwitchModifier::AttributeId);
  t.Field("Value", &AttributeSwitchModifier::Value);
  t.Field("Priority", &AttributeSwitchModifier::Priority);
}

}  // namespace items
