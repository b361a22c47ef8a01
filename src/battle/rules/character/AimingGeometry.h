#pragma once

#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterSettings.h"
#include "engine/entity/System.h"

namespace battle {

namespace CharacterAimingStateUtils {

// Calculates the points from which a character sees and shoots and at which it aims from its angles. `barrelShootPoint`
// is the muzzle of the weapon's model; without a weapon it is where the hands are.
void CalculateNormalAimingState(AimingState& aimingState, const CharacterSettings& characterSettings,
                                LocomotionPose locomotionPose, engine::Vec3 translation, bool isAiming,
                                engine::Vec3 barrelShootPoint = {});

// The muzzle of the weapon in the character's hands.
engine::Vec3 GetBarrelShootPoint(const engine::World& world, engine::Entity character);

}  // namespace CharacterAimingStateUtils

// For clients: updates the aiming state of all characters but the player's own, which CharacterControlSystem updates.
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
