#include "items/attributes/AttributeModifiers.h"

#include "engine/types/TypeBuilder.h"

namespace items {

using Properties = std::optional<AttributeModificationProperties>;

Properties AttributeAbsoluteModifier::TryGetProperties(items::AttributeId attributeId,
                                                       AttributeType attributeType) const {
  if (attributeId != AttributeId || attributeType != AttributeType::Number) return std::nullopt;
  if (ApplyBeforeRelativeModifiers) return AttributeModificationProperties{.EarlyAbsoluteModifiers = AbsoluteChange};
  return AttributeModificationProperties{.LateAbsoluteModifiers = AbsoluteChange};
}

Properties AttributeRelativeModifier::TryGetProperties(items::AttributeId attributeId,
                                                       AttributeType attributeType) const {
  if (attributeId != AttributeId || attributeType != AttributeType::Number) return std::nullopt;
  if (RelativeChange > 0) return AttributeModificationProperties{.RelativeIncreaseModifiers = RelativeChange};
  return AttributeModificationProperties{.RelativeDecreaseModifiers = RelativeChange};
}

Properties AttributeOverwriteModifier::TryGetProperties(items::AttributeId attributeId,
                                                        AttributeType attributeType) const {
  if (attributeId != AttributeId || attributeType != AttributeType::Number) return std::nullopt;
  return AttributeModificationProperties{.OverwritePriority = static_cast<float>(Priority),
                                         .OverwriteFloatModifier = Value};
}

Properties AttributeSwitchModifier::TryGetProperties(items::AttributeId attributeId,
                                                     AttributeType attributeType) const {
  if (attributeId != AttributeId || attributeType != AttributeType::Switch) return std::nullopt;
  return AttributeModificationProperties{.OverwritePriority = static_cast<float>(Priority),
                                         .OverwriteBooleanModifier = Value};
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

void AttributeSwitchModifier::Describe(engine::TypeBuilder<AttributeSwitchModifier>& t) {
  t.TypeId("AttributeSwitchModifier").Implements<IAttributeModifier>();
  t.Field("AttributeId", &AttributeSwitchModifier::AttributeId);
  t.Field("Value", &AttributeSwitchModifier::Value);
  t.Field("Priority", &AttributeSwitchModifier::Priority);
}

}  // namespace items
