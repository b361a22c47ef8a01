/*
 * Registers the fields of the asset and its nested records, from the inside out: points by angle
 * form a pose, poses form the entry of one handle type, and the asset holds a default entry beside
 * a list of others.
 */
#include "battle/stage/visuals/CharacterWeaponAttachPointsAsset.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

using Points = CharacterWeaponAttachPointsAsset;

void Points::PointDefinition::Describe(engine::TypeBuilder<PointDefinition>& t) {
  t.Field("Angle", &PointDefinition::Angle);
  t.Field("Position", &PointDefinition::Position);
  t.Field("Rotation", &PointDefinition::Rotation);
}
void Points::PoseDefinition::Describe(engine::TypeBuilder<PoseDefinition>& t) {
  // This is the pose's list of points, not the alias Points that this file uses for the whole
  // asset.
  t.Field("Points", &PoseDefinition::Points);
}
void Points::WeaponHandleAnimations::Describe(engine::TypeBuilder<WeaponHandleAnimations>& t) {
  t.Field("HandleType", &WeaponHandleAnimations::HandleType);
  // Two stances with three poses each make six; the first-person pose is the seventh.
  t.Field("StandWalking", &WeaponHandleAnimations::StandWalking);
  t.Field("StandRunning", &WeaponHandleAnimations::StandRunning);
  t.Field("StandAiming", &WeaponHandleAnimations::StandAiming);
  t.Field("CrouchWalking", &WeaponHandleAnimations::CrouchWalking);
  t.Field("CrouchRunning", &WeaponHandleAnimations::CrouchRunning);
  t.Field("CrouchAiming", &WeaponHandleAnimations::CrouchAiming);
  t.Field("FirstPersonAimDownSight", &WeaponHandleAnimations::FirstPersonAimDownSight);
}
void Points::Describe(engine::TypeBuilder<Points>& t) {
  t.Base<SettingsAsset>();
  t.Field("DefaultWeaponAnimatedAttachPoint", &Points::DefaultWeaponAnimatedAttachPoint);
  t.Field("WeaponAnimatedAttachPoints", &Points::WeaponAnimatedAttachPoints);
}

}  // namespace battle
