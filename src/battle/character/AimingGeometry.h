#pragma once

#include "battle/character/AimingState.h"
#include "battle/character/CharacterSettings.h"
#include "engine/entity/System.h"

namespace battle {

namespace CharacterAimingStateUtils {

// The points from which a character sees and at which it aims, out of its angles.
void CalculateNormalAimingState(AimingState& aimingState, const CharacterSettings& characterSettings,
                                LocomotionPose locomotionPose, engine::Vec3 translation, bool isAiming);

}  // namespace CharacterAimingStateUtils

// On clients, for everybody but the own character, whose control does it.
class InterpolatedAimingStateUpdate final : public engine::System {
 public:
  ENGINE_TYPE(InterpolatedAimingStateUpdate)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
};

}  // namespace battle
