/*
 * Collects the changes from modification sources and calculates the final value of one attribute.
 * An AttributeModificationHost is passed to each source's ApplyTo, which asks its modifiers for
 * properties that fit the attribute and adds them through Apply. Once all sources have had their
 * turn, one of the Calculate methods combines the sums with the base value. Sources are shared
 * between hosts, so applying one leaves it unchanged, and scaling is done on copies.
 */
#include "items/attributes/AttributeModificationSources.h"

#include "engine/base/Numeric.h"
#include "engine/types/TypeBuilder.h"

namespace items {

// --- AttributeModificationHost

void AttributeModificationHost::Apply(const AttributeModificationProperties& properties) {
  _sum.EarlyAbsoluteModifiers += properties.EarlyAbsoluteModifiers;
  _sum.LateAbsoluteModifiers += properties.LateAbsoluteModifiers;
  // Increases add up from 1: changes of 0.2 and 0.3 give a factor of 1.5.
  _sum.RelativeIncreaseModifiers += properties.RelativeIncreaseModifiers;
  // Decreases multiply instead: -0.2 twice gives 0.8 * 0.8 = 0.64. The floor of 0.001 keeps a
  // change of -1 or less from making the factor zero or negative.
  _sum.RelativeDecreaseModifiers *= engine::MaxFirst(0.001f, 1 + properties.RelativeDecreaseModifiers);
  // Only a strictly higher priority replaces an earlier overwrite, so on a tie the first one
  // stays.
  if (properties.OverwritePriority <= _sum.OverwritePriority) return;
  _sum.OverwritePriority = properties.OverwritePriority;
  _sum.OverwriteFloatModifier = properties.OverwriteFloatModifier;
  _sum.OverwriteBooleanModifier = properties.OverwriteBooleanModifier;
}

float AttributeModificationHost::CalculateModifiedFloatValue() const {
  // An overwrite with a priority above 0 discards the base value and all other changes, late ones
  // included.
  if (_sum.OverwritePriority > 0) return _sum.OverwriteFloatModifier;
  // With a base of 10, early +2, increases of 0.5, a decrease of -0.2 and late +1, the result is
  // 12 * 1.5 * 0.8 + 1 = 15.4.
  return (_value.FloatBaseValue + _sum.EarlyAbsoluteModifiers) * _sum.RelativeIncreaseModifiers *
             _sum.RelativeDecreaseModifiers +
         _sum.LateAbsoluteModifiers;
}

bool AttributeModificationHost::CalculateModifiedBooleanValue() const {
  return _sum.OverwritePriority > 0 ? _sum.OverwriteBooleanModifier : _value.BoolBaseValue;
}

// --- Modification sources

void BaseAttributeModificationSource::ApplyTo(AttributeModificationHost& host) const {
  for (const AttributeModifierPtr& modifier : AttributeModifiers)
    if (const auto properties = modifier->TryGetProperties(host.AttributeId(), host.AttributeType()))
      host.Apply(*properties);
}

void AttributeDynamicModificationsSource::ApplyTo(AttributeModificationHost& host) const {
  // The two parts are added, not multiplied: a BaseMultiplier of 0.5 and a multiplier of 3 give
  // 3.5.
  const float factor = BaseMultiplier + _multiplier;
  for (const AttributeModifierPtr& modifier : AttributeModifiers) {
    auto properties = modifier->TryGetProperties(host.AttributeId(), host.AttributeType());
    if (!properties) continue;
    // The properties are this loop's own, so scaling them doesn't touch the modifier. Overwrite
    // values and priorities are not scaled.
    properties->EarlyAbsoluteModifiers *= factor;
    properties->LateAbsoluteModifiers *= factor;
    // A negative factor makes a decrease of an increase, and the other way round.
    const float relative = (properties->RelativeIncreaseModifiers + properties->RelativeDecreaseModifiers) * factor;
    // The sign decides the field anew, because Apply adds increases but multiplies decreases: 0.1
    // with a factor of -2 becomes a decrease of -0.2.
    properties->RelativeIncreaseModifiers = relative > 0 ? relative : 0;
    properties->RelativeDecreaseModifiers = relative > 0 ? 0 : relative;
    host.Apply(*properties);
  }
}

std::shared_ptr<AttributeDynamicModificationsSource>
AttributeDynamicModificationsSource::GetAttributeModificationsSourceWithMultiplier(float multiplier) const {
  auto copy = std::make_shared<AttributeDynamicModificationsSource>(*this);
  // Replaces the multiplier rather than scaling it: asking a copy that has 2 for 3 gives 3, not 6.
  copy->_multiplier = multiplier;
  return copy;
}

AttributeModificationSourcePtr WithMultiplier(const AttributeModificationSourcePtr& source, float multiplier) {
  const auto* dynamicSource = engine::As<AttributeDynamicModificationsSource>(source.get());
  return dynamicSource ? dynamicSource->GetAttributeModificationsSourceWithMultiplier(multiplier) : source;
}

// --- Descriptions

void AttributeModificationsSource::Describe(engine::TypeBuilder<AttributeModificationsSource>& t) {
  t.TypeId("AttributeModificationsSource").Implements<IAttributeModificationSource>();
  t.Field("Id", &AttributeModificationsSource::_id);
  t.Field("AttributeModifiers", &AttributeModificationsSource::AttributeModifiers);
}

// The multiplier of a copy is not registered, only the BaseMultiplier.
void AttributeDynamicModificationsSource::Describe(engine::TypeBuilder<AttributeDynamicModificationsSource>& t) {
  t.TypeId("AttributeDynamicModificationsSource").Implements<IAttributeModificationSource>();
  t.Field("Id", &AttributeDynamicModificationsSource::_id);
  t.Field("AttributeModifiers", &AttributeDynamicModificationsSource::AttributeModifiers);
  t.Field("BaseMultiplier", &AttributeDynamicModificationsSource::BaseMultiplier);
}

// ApplyTo checks neither BodyPartId nor Status, so whoever adds this source to a host must first
// check that the body part has that status.
void BodyPartAttributeModificationsSource::Describe(engine::TypeBuilder<BodyPartAttributeModificationsSource>& t) {
  t.TypeId("BodyPartAttributeModificationsSource").Implements<IAttributeModificationSource>();
  t.Field("Id", &BodyPartAttributeModificationsSource::_id);
  t.Field("BodyPartId", &BodyPartAttributeModificationsSource::BodyPartId);
  t.Field("Status", &BodyPartAttributeModificationsSource::Status);
  t.Field("AttributeModifiers", &BodyPartAttributeModificationsSource::AttributeModifiers);
}

}  // namespace items
