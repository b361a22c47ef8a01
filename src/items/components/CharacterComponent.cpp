/*
 * Registers a character's settings with the engine's type system and works out the greatest speed
 * factor that they allow. The records nest: the component holds its data, the data holds the
 * settings, and the settings hold one PoseSettings for standing and one for crouching. The speed
 * query follows the same path, from the settings to each pose and its four factors.
 */
#include "items/components/CharacterComponent.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace items {

using Settings = CharacterSettingsData;

// An enum can't have member functions, so this is a free function, which the settings declare as a
// friend.
void Describe(engine::TypeBuilder<Settings::DeathAnimationType>& t) {
  using Type = Settings::DeathAnimationType;
  // IsRagdollEnabled is true for both ragdoll values; they differ in whether the ragdoll starts at
  // once or after the animation.
  t.Value("AnimationOnly", Type::AnimationOnly).Value("RagdollOnly", Type::RagdollOnly);
  t.Value("RagdollAfterAnimation", Type::RagdollAfterAnimation);
}
void Settings::SpeedModifier::Describe(engine::TypeBuilder<Settings::SpeedModifier>& t) {
  t.Field("Normal", &Settings::SpeedModifier::Normal);
  t.Field("AimDownSight", &Settings::SpeedModifier::AimDownSight);
  t.Field("ThirdPersonAimDownSight", &Settings::SpeedModifier::ThirdPersonAimDownSight);
  t.Field("Sprint", &Settings::SpeedModifier::Sprint);
}
void Settings::CameraOffset::Describe(engine::TypeBuilder<Settings::CameraOffset>& t) {
  t.Field("Height", &Settings::CameraOffset::Height);
  t.Field("Right", &Settings::CameraOffset::Right);
  t.Field("Forward", &Settings::CameraOffset::Forward);
}
void Settings::PoseSettings::Describe(engine::TypeBuilder<Settings::PoseSettings>& t) {
  // Inside PoseSettings this name is the member, which hides the outer type of the same name.
  t.Field("SpeedModifier", &Settings::PoseSettings::SpeedModifier);
  t.Field("EyeHeight", &Settings::PoseSettings::EyeHeight);
  t.Field("ThirdPersonCameraOffset", &Settings::PoseSettings::ThirdPersonCameraOffset);
  t.Field("ThirdPersonAimingCameraOffset", &Settings::PoseSettings::ThirdPersonAimingCameraOffset);
  t.Field("FirstPersonCameraOffset", &Settings::PoseSettings::FirstPersonCameraOffset);
}
void Settings::Describe(engine::TypeBuilder<Settings>& t) {
  t.Field("DeathAnimation", &Settings::DeathAnimation);
  t.Field("OptimizeDeadBodyState", &Settings::OptimizeDeadBodyState);
  t.Field("DespawnAfterDeathDelay", &Settings::DespawnAfterDeathDelay);
  // A separate flag keeps a power of 0 distinct from a power that was not specified.
  t.Field("SpecifyDisableAnimationImpactPower", &Settings::SpecifyDisableAnimationImpactPower);
  t.Field("DisableAnimationImpactPower", &Settings::DisableAnimationImpactPower);
  t.Field("StandPose", &Settings::StandPose);
  t.Field("CrouchPose", &Settings::CrouchPose);
  t.Field("WalkInputSpeedRange", &Settings::WalkInputSpeedRange);
  t.Field("RunInputSpeedRange", &Settings::RunInputSpeedRange);
  t.Field("LegsJammingAnimatorLayerIndex", &Settings::LegsJammingAnimatorLayerIndex);
  t.Field("ArmShakingAnimatorLayerIndex", &Settings::ArmShakingAnimatorLayerIndex);
  // Counted in whole ticks, whereas DespawnAfterDeathDelay is in seconds.
  t.Field("AfterAimRestrictionCooldown", &Settings::AfterAimRestrictionCooldown);
  t.Field("CapsuleHeight", &Settings::CapsuleHeight);
  t.Field("CapsuleRadius", &Settings::CapsuleRadius);
  t.Field("CapsuleUpOffset", &Settings::CapsuleUpOffset);
}
void CharacterComponentData::Describe(engine::TypeBuilder<CharacterComponentData>& t) {
  t.Field("FirstPersonVisualName", &CharacterComponentData::FirstPersonVisualName);
  t.Field("RagdollName", &CharacterComponentData::RagdollName);
  t.Field("UiVisualName", &CharacterComponentData::UiVisualName);
  t.Field("SettingsData", &CharacterComponentData::SettingsData);
}
void CharacterComponent::Describe(engine::TypeBuilder<CharacterComponent>& t) {
  t.TypeId("CharacterComponent").Base<AbstractItemComponent>();
  t.Field("_data", &CharacterComponent::_data);
}

// Compares all four factors, aiming included, with no lower limit: 1, 0.6, 0.5 and 1.5 give 1.5,
// but 0.9, 0.6, 0.5 and 0.8 give 0.9. A new activity's factor has to be added to this list, or the
// maximum can come out too low.
float Settings::SpeedModifier::GetMaximumSpeedModifier() const {
  return std::max({Normal, AimDownSight, ThirdPersonAimDownSight, Sprint});
}

// The result is a factor, not a speed. With 1.5 as the standing maximum and 0.8 as the crouching
// one, it is 1.5.
float Settings::GetMaximumSpeedModifier() const {
  return std::max(StandPose.SpeedModifier.GetMaximumSpeedModifier(),
                  CrouchPose.SpeedModifier.GetMaximumSpeedModifier());
}

}  // namespace items
