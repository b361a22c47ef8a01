#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace battle {

// Belongs on the model of a weapon, or of a module for weapons: names the points that matter to others. Each may be
// missing. Where several modules of a weapon have a point, the last one counts.
class WeaponAttachPoints final : public engine::Component {
 public:
  ENGINE_TYPE(WeaponAttachPoints)

  engine::Ref<engine::Transform> BulletSpawnPoint;
  engine::Ref<engine::Transform> MuzzleFlashSpawnPoint;
  engine::Ref<engine::Transform> SmokeSpawnPoint;
  engine::Ref<engine::Transform> SightCameraPoint;       // the eye of somebody who looks through the sight
  engine::Ref<engine::Transform> WeaponHoldingPoint;     // lies in the hand
  engine::Ref<engine::Transform> TacticalHandleIKPoint;  // where the other hand belongs, turned as that hand is
};

}  // namespace battle
