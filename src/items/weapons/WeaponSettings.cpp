/*
 * Describes the spread and recoil settings of firearms to the engine's type system, one Describe
 * method for each record. It holds no logic of its own; a field added to a record needs a line
 * here as well to be part of the description.
 */
#include "items/weapons/WeaponSettings.h"

#include "engine/types/TypeBuilder.h"

namespace items {

// Described once and used for both grips, so a field added here appears in the normal and in the
// aiming settings alike.
void ConeOfFireSettingsData::Settings::Describe(engine::TypeBuilder<Settings>& t) {
  t.Field("MinAngle", &Settings::MinAngle);
  t.Field("MaxAngle", &Settings::MaxAngle);
  t.Field("MovementIncreaseFactor", &Settings::MovementIncreaseFactor);
  t.Field("RotationIncreaseFactorPerAngle", &Settings::RotationIncreaseFactorPerAngle);
  t.Field("ChangeAimingModeIncrease", &Settings::ChangeAimingModeIncrease);
  t.Field("ShotIncrease", &Settings::ShotIncrease);
  t.Field("CooldownTime", &Settings::CooldownTime);
}

void ConeOfFireSettingsData::Describe(engine::TypeBuilder<ConeOfFireSettingsData>& t) {
  t.Field("NormalGripSettings", &ConeOfFireSettingsData::NormalGripSettings);
  t.Field("AimDownSightGripSettings", &ConeOfFireSettingsData::AimDownSightGripSettings);
}

// The limits are described one by one and nothing here sorts them. A minimum of 3 with a maximum
// of 1 is kept as it stands, so readers must not rely on the names for the order.
void RecoilSettingsData::Describe(engine::TypeBuilder<RecoilSettingsData>& t) {
  t.Field("RecoilSeed", &RecoilSettingsData::RecoilSeed);
  t.Field("ViewKickPitchVelocityMin", &RecoilSettingsData::ViewKickPitchVelocityMin);
  t.Field("ViewKickPitchVelocityMax", &RecoilSettingsData::ViewKickPitchVelocityMax);
  t.Field("ViewKickYawVelocityMin", &RecoilSettingsData::ViewKickYawVelocityMin);
  t.Field("ViewKickYawVelocityMax", &RecoilSettingsData::ViewKickYawVelocityMax);
  t.Field("ViewKickOffsetDecay", &RecoilSettingsData::ViewKickOffsetDecay);
  t.Field("ViewKickVelocityDecay", &RecoilSettingsData::ViewKickVelocityDecay);
  // Roll has a spring force, a damping and a minimum magnitude, where the pitch and yaw values
  // above come with an offset decay and a velocity decay.
  t.Field("ViewKickRollVelocityMin", &RecoilSettingsData::ViewKickRollVelocityMin);
  t.Field("ViewKickRollVelocityMax", &RecoilSettingsData::ViewKickRollVelocityMax);
  t.Field("ViewKickRollSpringForce", &RecoilSettingsData::ViewKickRollSpringForce);
  t.Field("ViewKickRollDamping", &RecoilSettingsData::ViewKickRollDamping);
  t.Field("ViewKickRollMinMagnitude", &RecoilSettingsData::ViewKickRollMinMagnitude);
  // The gun kick repeats the pitch, yaw and decay fields of the view kick, but has no roll.
  t.Field("GunKickPitchVelocityMin", &RecoilSettingsData::GunKickPitchVelocityMin);
  t.Field("GunKickPitchVelocityMax", &RecoilSettingsData::GunKickPitchVelocityMax);
  t.Field("GunKickYawVelocityMin", &RecoilSettingsData::GunKickYawVelocityMin);
  t.Field("GunKickYawVelocityMax", &RecoilSettingsData::GunKickYawVelocityMax);
  t.Field("GunKickOffsetDecay", &RecoilSettingsData::GunKickOffsetDecay);
  t.Field("GunKickVelocityDecay", &RecoilSettingsData::GunKickVelocityDecay);
}

}  // namespace items
