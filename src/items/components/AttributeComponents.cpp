/*
 * Finds the attribute changes that an item makes for a given activation and state, and describes
 * the attribute components to the type system. Lookups go through the component's design data and
 * return plain pointers into it, so a result must not be used after that data is gone.
 */
#include "items/components/AttributeComponents.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace items {

const AttributeModifierComponent::AttributeModificationSettings*
AttributeModifierComponent::GetAttributeModificationSettings(ActivationType activationType, StateType stateType) const {
  const auto matches = [&](const AttributeModificationSettings& settings) {
    // The equality test is for None: its value is 0, so it shares no bit with anything and matches
    // just settings that are None too. Otherwise one common flag is enough: InUse (2) matches
    // settings for Any (3), but not for Equipped (1).
    const bool isActivated =
        settings.ActivationType == activationType || HasAny(settings.ActivationType, activationType);
    // The state has to be equal. A search for IsBroken does not fall back to the Default settings.
    return isActivated && settings.StateType == stateType;
  };
  // When several settings match, their order in design data decides.
  const auto found = std::ranges::find_if(_data->AttributeSourceModificationList, matches);
  return found == _data->AttributeSourceModificationList.end() ? nullptr : &*found;
}

const IAttributeModificationSource* AttributeModifierComponent::GetAttributeModificationSource(
    ActivationType activationType, StateType stateType) const {
  // Null has two causes: no settings match, or the matching ones hold no source. Later matches are
  // not tried in the second case. The settings keep ownership of the source.
  const AttributeModificationSettings* settings = GetAttributeModificationSettings(activationType, stateType);
  return settings ? settings->AttributeModificationSource.get() : nullptr;
}

void Describe(engine::TypeBuilder<AttributeModifierComponentData::ActivationType>& t) {
  using enum AttributeModifierComponentData::ActivationType;
  t.Value("None", None);
  t.Value("Equipped", Equipped);
  t.Value("InUse", InUse);
  // Any equals Equipped and InUse combined, but has a name of its own.
  t.Value("Any", Any);
}

void Describe(engine::TypeBuilder<AttributeModifierComponentData::StateType>& t) {
  using enum AttributeModifierComponentData::StateType;
  // Unlike activations, states are plain alternatives and not combined as flags.
  t.Value("Default", Default);
  t.Value("IsBroken", IsBroken);
}

void AttributeModifierComponentData::AttributeModificationSettings::Describe(
    engine::TypeBuilder<AttributeModificationSettings>& t) {
  t.Field("ActivationType", &AttributeModificationSettings::ActivationType);
  t.Field("StateType", &AttributeModificationSettings::StateType);
  // Held through its interface, so entries of one list can have sources of different concrete
  // types.
  t.Field("AttributeModificationSource", &AttributeModificationSettings::AttributeModificationSource);
}

void AttributeModifierComponentData::Describe(engine::TypeBuilder<AttributeModifierComponentData>& t) {
  t.Field("AttributeSourceModificationList", &AttributeModifierComponentData::AttributeSourceModificationList);
}

void AttributeModifierComponent::Describe(engine::TypeBuilder<AttributeModifierComponent>& t) {
  t.TypeId("AttributeModifierComponent").Base<AbstractItemComponent>();
  t.Field("_data", &AttributeModifierComponent::_data);
}

void AttributeCollectionComponentData::AttributeCustomData::Describe(engine::TypeBuilder<AttributeCustomData>& t) {
  t.Field("AttributeId", &AttributeCustomData::AttributeId);
  // The value carries its own type, which tells whether the number or the switch counts.
  t.Field("Value", &AttributeCustomData::Value);
}

void AttributeCollectionComponentData::Describe(engine::TypeBuilder<AttributeCollectionComponentData>& t) {
  t.Field("Attributes", &AttributeCollectionComponentData::Attributes);
}

void AttributeCollectionComponent::Describe(engine::TypeBuilder<AttributeCollectionComponent>& t) {
  t.TypeId("AttributeCollectionComponent").Base<AbstractItemComponent>();
  t.Field("_data", &AttributeCollectionComponent::_data);
}

void AttributeHostComponent::Describe(engine::TypeBuilder<AttributeHostComponent>& t) {
  // The host pointer is not described. It is borrowed from elsewhere and stays null until
  // SetAttributeHost is called on the new component.
  t.TypeId("AttributeHostComponent").Base<AbstractItemComponent>();
}

}  // namespace items
