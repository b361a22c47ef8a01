/*
 * Tells the type system which fields two item components and their data records have; no damage is
 * worked out here. Each component registers a type id, its base and a single field, `_data`, and
 * the settings themselves are registered by the record types. For damage zones there is one more
 * level, as the component's data only wraps a settings record.
 */
#include "items/damage/DamageComponents.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void DamageZoneSettingsData::Describe(engine::TypeBuilder<DamageZoneSettingsData>& t) {
  t.Field("TriggerTimeout", &DamageZoneSettingsData::TriggerTimeout);
  t.Field("TriggerOnEnter", &DamageZoneSettingsData::TriggerOnEnter);
  t.Field("TriggerForHumans", &DamageZoneSettingsData::TriggerForHumans);
  t.Field("TriggerForBots", &DamageZoneSettingsData::TriggerForBots);
  t.Field("DamageData", &DamageZoneSettingsData::DamageData);
  t.Field("DamageEffect", &DamageZoneSettingsData::DamageEffect);
}

void DamageZoneComponentData::Describe(engine::TypeBuilder<DamageZoneComponentData>& t) {
  t.Field("DamageZoneSettings", &DamageZoneComponentData::DamageZoneSettings);
}
void DamageZoneComponent::Describe(engine::TypeBuilder<DamageZoneComponent>& t) {
  // The id is a string of its own, so renaming the class doesn't change it.
  t.TypeId("DamageZoneComponent").Base<AbstractItemComponent>();
  t.Field("_data", &DamageZoneComponent::_data);
}

void SelfInflictDamageComponentData::Describe(engine::TypeBuilder<SelfInflictDamageComponentData>& t) {
  t.Field("BodyPartIds", &SelfInflictDamageComponentData::BodyPartIds);
  t.Field("DamageData", &SelfInflictDamageComponentData::DamageData);
  t.Field("DamageEffectData", &SelfInflictDamageComponentData::DamageEffectData);
  t.Field("HitEffectDataId", &SelfInflictDamageComponentData::HitEffectDataId);
}
void SelfInflictDamageComponent::Describe(engine::TypeBuilder<SelfInflictDamageComponent>& t) {
  // The base is named explicitly, as for the zone component, to link this type to
  // AbstractItemComponent in its description.
  t.TypeId("SelfInflictDamageComponent").Base<AbstractItemComponent>();
  t.Field("_data", &SelfInflictDamageComponent::_data);
}

}  // namespace items
