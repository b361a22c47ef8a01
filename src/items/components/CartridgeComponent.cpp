/*
 * Registers the cartridge record and its component with the engine's type system, pairing each
 * field name with the member that holds its value.
 */
#include "items/components/CartridgeComponent.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void CartridgeComponentData::Describe(engine::TypeBuilder<CartridgeComponentData>& t) {
  t.Field("CaliberType", &CartridgeComponentData::CaliberType);
  t.Field("Type", &CartridgeComponentData::Type);
  t.Field("Class", &CartridgeComponentData::Class);
  t.Field("ProjectileId", &CartridgeComponentData::ProjectileId);
  t.Field("MuzzleVelocity", &CartridgeComponentData::MuzzleVelocity);
  t.Field("MaterialPiercingPower", &CartridgeComponentData::MaterialPiercingPower);
  t.Field("ProjectilesCount", &CartridgeComponentData::ProjectilesCount);
  t.Field("DamageData", &CartridgeComponentData::DamageData);
  t.Field("DamageEffectData", &CartridgeComponentData::DamageEffectData);
}

// The component adds no state of its own, so its record is the only field; the getters in the
// class all read from it.
void CartridgeComponent::Describe(engine::TypeBuilder<CartridgeComponent>& t) {
  t.TypeId("CartridgeComponent").Base<AbstractItemComponent>();
  t.Field("_data", &CartridgeComponent::_data);
}

}  // namespace items
