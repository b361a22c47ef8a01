#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/TemplateReader.h"

namespace battle {

// Where weapons sit in the hands of the figures with one skeleton: for each way of holding a weapon, each pose of the
// figure, and each angle of aim.
class CharacterWeaponAttachPointsAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(CharacterWeaponAttachPointsAsset)

  struct PointDefinition {
    ENGINE_RECORD(PointDefinition)
    float Angle = 0;        // of aim, in degrees; ascending within a pose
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

  WeaponHandleAnimations DefaultWeaponAnimatedAttachPoint;  // for all handle types without an entry
  std::vector<WeaponHandleAnimations> WeaponAnimatedAttachPoints;
};

}  // namespace battle
