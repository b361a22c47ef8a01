/*
 * Registers the weapon model's points by name with the type system; there is no other logic here,
 * and a point that isn't set is for the reader of the field to check.
 */
#include "battle/stage/visuals/WeaponAttachPoints.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void WeaponAttachPoints::Describe(engine::TypeBuilder<WeaponAttachPoints>& t) {
  t.Base<engine::Component>();
  t.Field("BulletSpawnPoint", &WeaponAttachPoints::BulletSpawnPoint);
  t.Field("MuzzleFlashSpawnPoint", &WeaponAttachPoints::MuzzleFlashSpawnPoint);
  t.Field("SmokeSpawnPoint", &WeaponAttachPoints::SmokeSpawnPoint);
  t.Field("SightCameraPoint", &WeaponAttachPoints::SightCameraPoint);
  t.Field("WeaponHoldingPoint", &WeaponAttachPoints::WeaponHoldingPoint);
  t.Field("TacticalHandleIKPoint", &WeaponAttachPoints::TacticalHandleIKPoint);
}

}  // namespace battle
