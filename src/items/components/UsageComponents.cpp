/*
 * Registers the components for using, inspecting, reloading and throwing items, and several
 * markers, with the type builder. Components with settings register a data record and then their
 * own _data member, while the markers register just a type id and their base. No item state is
 * read or changed here.
 */
#include "items/components/UsageComponents.h"

#include "engine/types/TypeBuilder.h"

namespace items {

// Each text name is paired by hand with a member. Swapping two members of the same type, such as a
// left and a right one, would still compile, so check both halves of a line when editing.
void UsableItemComponentData::Describe(engine::TypeBuilder<UsableItemComponentData>& t) {
  t.Field("HideWhenInactive", &UsableItemComponentData::HideWhenInactive);
  t.Field("ActiveAttachPoint", &UsableItemComponentData::ActiveAttachPoint);
  t.Field("InactiveAttachPoint", &UsableItemComponentData::InactiveAttachPoint);
  t.Field("HandleAnimationType", &UsableItemComponentData::HandleAnimationType);
  t.Field("TacticalHandleAnimationType", &UsableItemComponentData::TacticalHandleAnimationType);
  t.Field("TakeRightAnimationType", &UsableItemComponentData::TakeRightAnimationType);
  t.Field("TakeLeftAnimationType", &UsableItemComponentData::TakeLeftAnimationType);
  t.Field("RemoveRightAnimationType", &UsableItemComponentData::RemoveRightAnimationType);
  t.Field("RemoveLeftAnimationType", &UsableItemComponentData::RemoveLeftAnimationType);
}

// The settings become reachable through _data; the record's own field names are registered
// separately above.
void UsableItemComponent::Describe(engine::TypeBuilder<UsableItemComponent>& t) {
  t.TypeId("UsableItemComponent").Base<AbstractItemComponent>();
  t.Field("_data", &UsableItemComponent::_data);
}

void InspectTimeOverrideData::Describe(engine::TypeBuilder<InspectTimeOverrideData>& t) {
  t.Field("CellInspectTime", &InspectTimeOverrideData::CellInspectTime);
}

// The type id equals the class name, which here has no Component suffix; keep the literal as it
// is.
void InspectTimeOverride::Describe(engine::TypeBuilder<InspectTimeOverride>& t) {
  t.TypeId("InspectTimeOverride").Base<AbstractItemComponent>();
  t.Field("_data", &InspectTimeOverride::_data);
}

void SupportWeaponReloadComponentData::Describe(engine::TypeBuilder<SupportWeaponReloadComponentData>& t) {
  t.Field("ReloadSpeedModifier", &SupportWeaponReloadComponentData::ReloadSpeedModifier);
}

void SupportWeaponReloadComponent::Describe(engine::TypeBuilder<SupportWeaponReloadComponent>& t) {
  t.TypeId("SupportWeaponReloadComponent").Base<AbstractItemComponent>();
  t.Field("_data", &SupportWeaponReloadComponent::_data);
}

// No _data field is registered from here on: these components are described by their type id and
// base alone.
void ThrowableComponent::Describe(engine::TypeBuilder<ThrowableComponent>& t) {
  t.TypeId("ThrowableComponent").Base<AbstractItemComponent>();
}

void FuelComponent::Describe(engine::TypeBuilder<FuelComponent>& t) {
  t.TypeId("FuelComponent").Base<AbstractItemComponent>();
}

void PhantomItemComponent::Describe(engine::TypeBuilder<PhantomItemComponent>& t) {
  t.TypeId("PhantomItemComponent").Base<AbstractItemComponent>();
}

void NotWipeableComponent::Describe(engine::TypeBuilder<NotWipeableComponent>& t) {
  t.TypeId("NotWipeableComponent").Base<AbstractItemComponent>();
}

void IsPickableComponent::Describe(engine::TypeBuilder<IsPickableComponent>& t) {
  t.TypeId("IsPickableComponent").Base<AbstractItemComponent>();
}

}  // namespace items
