/*
 * Describes the access components, their data records and the restriction enum to the engine's
 * type system. Each data component is described in two steps: its record lists the fields, and the
 * component then exposes that record as its single field, `_data`.
 */
#include "items/components/AccessComponents.h"

#include "engine/types/TypeBuilder.h"

namespace items {

// A free function, because an enum cannot have a member function of its own.
void Describe(engine::TypeBuilder<SessionEntranceRestrictionComponentData::RestrictionMode>& t) {
  using enum SessionEntranceRestrictionComponentData::RestrictionMode;
  t.Value("Always", Always);
  t.Value("OnlyWhenInOtherContainer", OnlyWhenInOtherContainer);
}

void KeyComponent::Describe(engine::TypeBuilder<KeyComponent>& t) {
  // The base is given as AbstractItemComponent, although the class derives from it through a
  // template; the template does not appear in the description. A key has no field, so its presence
  // on the item is the whole information.
  t.TypeId("KeyComponent").Base<AbstractItemComponent>();
}

void InteractionRequirementsComponentData::Describe(engine::TypeBuilder<InteractionRequirementsComponentData>& t) {
  // The list is written by hand: a member added to the struct stays undescribed until it gets a
  // line here.
  t.Field("SourceFilter", &InteractionRequirementsComponentData::SourceFilter);
  t.Field("SourceParentRequirements", &InteractionRequirementsComponentData::SourceParentRequirements);
  t.Field("SourceRequirements", &InteractionRequirementsComponentData::SourceRequirements);
  t.Field("DestinationFilter", &InteractionRequirementsComponentData::DestinationFilter);
  t.Field("DestinationRequiredCondition", &InteractionRequirementsComponentData::DestinationRequiredCondition);
  t.Field("DestinationRequirements", &InteractionRequirementsComponentData::DestinationRequirements);
  t.Field("SourceErrorMessage", &InteractionRequirementsComponentData::SourceErrorMessage);
  t.Field("SourceParentErrorMessage", &InteractionRequirementsComponentData::SourceParentErrorMessage);
  t.Field("DestinationErrorMessage", &InteractionRequirementsComponentData::DestinationErrorMessage);
  t.Field("DestinationParentErrorMessage", &InteractionRequirementsComponentData::DestinationParentErrorMessage);
}

void InteractionRequirementsComponent::Describe(engine::TypeBuilder<InteractionRequirementsComponent>& t) {
  t.TypeId("InteractionRequirementsComponent").Base<AbstractItemComponent>();
  // The record is inherited from DataComponent, and its contents are described by the function
  // above.
  t.Field("_data", &InteractionRequirementsComponent::_data);
}

void UnlockRequirementsComponentData::Describe(engine::TypeBuilder<UnlockRequirementsComponentData>& t) {
  // A null filter is a possible value here, and Requirements() hands it on unchanged, so callers
  // have to handle it.
  t.Field("Requirements", &UnlockRequirementsComponentData::Requirements);
}

void UnlockRequirementsComponent::Describe(engine::TypeBuilder<UnlockRequirementsComponent>& t) {
  t.TypeId("UnlockRequirementsComponent").Base<AbstractItemComponent>();
  t.Field("_data", &UnlockRequirementsComponent::_data);
}

void SessionEntranceRestrictionComponentData::Describe(
    engine::TypeBuilder<SessionEntranceRestrictionComponentData>& t) {
  // A record in which this field is not set keeps the struct's initial value, Always.
  t.Field("RestrictionPolicy", &SessionEntranceRestrictionComponentData::RestrictionPolicy);
}

void SessionEntranceRestrictionComponent::Describe(engine::TypeBuilder<SessionEntranceRestrictionComponent>& t) {
  t.TypeId("SessionEntranceRestrictionComponent").Base<AbstractItemComponent>();
  t.Field("_data", &SessionEntranceRestrictionComponent::_data);
}

}  // namespace items
