#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/TemplateReader.h"

namespace battle {

// Where weapons sit in the hands of the figures with one skeleton: for each way of holding one, each pose, and the
// angle at which it aims.
class CharacterWeaponAttachPointsAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(CharacterWeaponAttachPointsAsset)

  struct PointDefinition {
    ENGINE_RECORD(PointDefinition)
    float Angle = 0;        // degrees; those of a pose ascend
    engine::Vec3 Position;  // of the weapon, in the space of the figure
    engine::Vec3 Rotation;  // degrees
  };
  struct PoseDefinition {
    ENGINE_RECORD(PoseDefinition)
    std::vector<PointDefinition> Points;
  };
  struct WeaponHandleAnimations {
    ENGINE_RECORD(WeaponHandleAnimations)
    int32_t HandleType = 0;  // a weapon's HandleAnimationType
    PoseDefinition StandWalking;
    PoseDefinition StandRunning;
    PoseDefinition StandAiming;
    PoseDefinition CrouchWalking;
    PoseDefinition CrouchRunning;
    PoseDefinition CrouchAiming;
    PoseDefinition FirstPersonAimDownSight;
  };

  WeaponHandleAnimations DefaultWeaponAnimatedAttachPoint;  // for all types that have none of their own
  std::vector<WeaponHandleAnimations> WeaponAnimatedAttachPoints;
};

}  // namespace battle
