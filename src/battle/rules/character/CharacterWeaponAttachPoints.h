#pragma once

#include <memory>
#include <vector>

#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/stage/visuals/CharacterWeaponAttachPointsAsset.h"

namespace battle {

// A figure's CharacterWeaponAttachPointsAsset as the simulation reads it: where the character holds its weapon.
class CharacterWeaponAttachPointsBlobAsset {
 public:
  struct AttachPoint {
    engine::Pose Pose;  // of the weapon, relative to the character's feet
    // The pose doesn't follow the aim's pitch: the caller turns it.
    bool RequireManualPitchRotation = true;
  };

  explicit CharacterWeaponAttachPointsBlobAsset(const CharacterWeaponAttachPointsAsset& asset);

  // `speed` is from 0 to 1, the pitch of the aim in degrees. Handle types without an entry use the default one.
  AttachPoint GetWeaponAttachPoint(int32_t handleType, LocomotionPose pose, ControlModeType mode, float speed,
                                   float aimPitch) const;

 private:
  struct PointDefinition {
    float Angle = 0;
    engine::Pose Pose;
  };
  using PoseDefinition = std::vector<PointDefinition>;
  struct WeaponHandleAnimation {
    int32_t HandleType = 0;
    PoseDefinition StandWalking, StandRunning, StandAiming;
    PoseDefinition CrouchWalking, CrouchRunning, CrouchAiming;
    PoseDefinition FirstPersonAimDownSight;
  };

  static PoseDefinition Convert(const CharacterWeaponAttachPointsAsset::PoseDefinition& pose);
  static WeaponHandleAnimation Convert(const CharacterWeaponAttachPointsAsset::WeaponHandleAnimations& animations);
  static engine::Pose Sample(const PoseDefinition& pose, float pitch);

  std::vector<WeaponHandleAnimation> _weaponAnimatedAttachPoints;  // the default entry is the first
};

// On characters whose figure says how it holds weapons. Characters without a figure hold them all alike.
struct CharacterWeaponAttachPoints {
  std::shared_ptr<const CharacterWeaponAttachPointsBlobAsset> Asset;
};

}  // namespace battle
