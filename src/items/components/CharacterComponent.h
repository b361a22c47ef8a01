#pragma once

#include <cstdint>
#include <string>

#include "core/values/DataRecords.h"
#include "items/model/AbstractItemComponent.h"

namespace items {

// Settings for the characters of one platform: how they move, see and die.
struct CharacterSettingsData {
  ENGINE_RECORD(CharacterSettingsData)

  enum class DeathAnimationType : int32_t { AnimationOnly = 0, RagdollOnly = 1, RagdollAfterAnimation = 2 };
  friend void Describe(engine::TypeBuilder<DeathAnimationType>& t);

  // Factors for the speed of the pose, by the character's activity.
  struct SpeedModifier {
    ENGINE_RECORD(SpeedModifier)
    float Normal = 1;
    float AimDownSight = 1;
    float ThirdPersonAimDownSight = 1;
    float Sprint = 1;

    float GetMaximumSpeedModifier() const;
  };
  // The camera's position in metres, relative to the character's.
  struct CameraOffset {
    ENGINE_RECORD(CameraOffset)
    float Height = 0;
    float Right = 0;
    float Forward = 0;
  };
  struct PoseSettings {
    ENGINE_RECORD(PoseSettings)
    CharacterSettingsData::SpeedModifier SpeedModifier;
    float EyeHeight = 0;
    CameraOffset ThirdPersonCameraOffset;
    CameraOffset ThirdPersonAimingCameraOffset;
    CameraOffset FirstPersonCameraOffset;
  };

  DeathAnimationType DeathAnimation = DeathAnimationType::AnimationOnly;
  bool OptimizeDeadBodyState = false;
  float DespawnAfterDeathDelay = 0;  // seconds, for AnimationOnly
  bool SpecifyDisableAnimationImpactPower = false;
  float DisableAnimationImpactPower = 0;  // deadly hits of this power skip the animation
  PoseSettings StandPose;
  PoseSettings CrouchPose;
  core::MinMaxRange WalkInputSpeedRange;  // of the movement stick, 0 to 1
  core::MinMaxRange RunInputSpeedRange;
  int32_t LegsJammingAnimatorLayerIndex = -1;
  int32_t ArmShakingAnimatorLayerIndex = -1;
  int32_t AfterAimRestrictionCooldown = 0;  // ticks
  float CapsuleHeight = 0;                  // metres
  float CapsuleRadius = 0;
  float CapsuleUpOffset = 0;

  float GetMaximumSpeedModifier() const;
  bool IsRagdollEnabled() const { return DeathAnimation != DeathAnimationType::AnimationOnly; }
  bool IsRagdollActivateInstantly() const { return DeathAnimation == DeathAnimationType::RagdollOnly; }
  bool IsRagdollActivateAfterAnimation() const { return DeathAnimation == DeathAnimationType::RagdollAfterAnimation; }
};

struct CharacterComponentData {
  ENGINE_RECORD(CharacterComponentData)
  // Names of assets.
  std::string FirstPersonVisualName;
  std::string RagdollName;
  std::string UiVisualName;
  CharacterSettingsData SettingsData;
};

// A platform that can be a character in the world.
class CharacterComponent final : public DataComponent<CharacterComponent, CharacterComponentData> {
 public:
  ENGINE_TYPE(CharacterComponent)
  using DataComponent::DataComponent;

  const std::string& FirstPersonVisualName() const { return _data->FirstPersonVisualName; }
  const std::string& RagdollName() const { return _data->RagdollName; }
  const std::string& UiVisualName() const { return _data->UiVisualName; }
  const CharacterSettingsData& SettingsData() const { return _data->SettingsData; }
};

}  // namespace items
