#pragma once

#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterSettings.h"
#include "engine/entity/System.h"

namespace battle {

namespace CharacterAimingStateUtils {

// The points from which a character sees and shoots and at which it aims, out of its angles. The muzzle is that of the
// weapon's model; without a weapon it is where the hands are.
void CalculateNormalAimingState(AimingState& aimingState, const CharacterSettings& characterSettings,
                                LocomotionPose locomotionPose, engine::Vec3 translation, bool isAiming,
                                engine::Vec3 barrelShootPoint = {});

// Of the weapon in its hands.
engine::Vec3 GetBarrelShootPoint(const engine::World& world, engine::Entity character);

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
