/*
 * Describes ammunition through a record of ballistic and damage values and a component with
 * read-only access to it.
 */
#pragma once

#include <cstdint>

#include "items/model/AbstractItemComponent.h"
#include "items/model/DamageData.h"

namespace items {

struct CartridgeComponentData {
  ENGINE_RECORD(CartridgeComponentData)
  int32_t CaliberType = 0;
  int32_t Type = 0;
  int32_t Class = 1;
  int32_t ProjectileId = 0;
  float MuzzleVelocity = 0;
  // A record that doesn't set this has 100, the same number that the getter falls back to.
  int32_t MaterialPiercingPower = 100;
  int32_t ProjectilesCount = 1;  // the number of pellets in one shot
  items::DamageData DamageData;
  items::DamageEffectData DamageEffectData;
};

// Makes the item ammunition.
class CartridgeComponent final : public DataComponent<CartridgeComponent, CartridgeComponentData> {
 public:
  ENGINE_TYPE(CartridgeComponent)
  using DataComponent::DataComponent;

  int32_t CaliberType() const { return _data->CaliberType; }
  int32_t Type() const { return _data->Type; }
  int32_t Class() const { return _data->Class; }
  int32_t ProjectileId() const { return _data->ProjectileId; }
  float MuzzleVelocity() const { return _data->MuzzleVelocity; }
  // Never below 1.
  int32_t MaterialPiercingPower() const {
    // Zero and negative values count as unset and give 100, not 1: a record with 0 or -5 yields
    // 100, while 1 stays 1 and 40 stays 40. Read the power through this getter, since the raw
    // field skips the fallback.
    return _data->MaterialPiercingPower < 1 ? 100 : _data->MaterialPiercingPower;
  }
  int32_t ProjectilesCount() const { return _data->ProjectilesCount; }
  const items::DamageData& DamageData() const { return _data->DamageData; }
  const items::DamageEffectData& DamageEffectData() const { return _data->DamageEffectData; }
};

}  // namespace items
