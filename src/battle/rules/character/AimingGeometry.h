#pragma once

#include "battle/rules/character/AimingState.h"
#include "battle/rules/state/CharacterSettings.h"
#include "engine/entity/System.h"

namespace battle {

class CharacterWeaponAttachPointsBlobAsset;

// The weapon in a character's hands, as far as the aim depends on it. All zeros for empty hands.
struct AimedWeapon {
  engine::Entity Entity;
  int32_t HandleAnimationType = 0;
  engine::Vec3 BarrelShootPoint;  // the muzzle, relative to the hand
  engine::Vec3 SightPoint;        // from where the character looks through the sight, relative to the hand
  float Magnification = 0;        // of the sight; 1 or less: none

  // What the character holds.
  static AimedWeapon Of(const engine::World& world, engine::Entity character);
};

// What a character's aim depends on, beside its angles.
struct AimingSituation {
  const CharacterSettings& Settings;
  const CharacterWeaponAttachPointsBlobAsset* AttachPoints = nullptr;  // null: all weapons are held alike
  LocomotionPose Pose{};
  ControlModeType ControlMode{};
  float Speed = 0;  // 1 is running
  engine::Vec3 Position;
  AimedWeapon Weapon;

  // Of a character with settings, in its current state.
  static AimingSituation Of(const engine::World& world, engine::Entity character);
};

// Each function but the last calculates the points from which a character sees and shoots and at which it aims, from
// its angles. Only clients of the character's own player show anything but the third person.
namespace CharacterAimingStateUtils {

void CalculateNormalAimingState(AimingState& aimingState, const AimingSituation& situation);
// Through the sight: the aim follows the weapon.
void CalculateAimDownSightAimingState(AimingState& aimingState, const AimingSituation& situation);
// The view looks down by 64 degrees at most. The weapon's points stay as they are.
void CalculateFirstPersonAimingState(AimingState& aimingState, const AimingSituation& situation);
// Chooses among the three by the control mode.
void CalculateAimingState(AimingState& aimingState, const AimingSituation& situation);

// The weapon's place relative to the eyes while the character looks through the sight.
engine::Pose GetAdsWeaponAttachPoint(const AimingState& aimingState, const AimingSituation& situation);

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
