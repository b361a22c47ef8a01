#pragma once

#include "engine/base/Random.h"
#include "engine/math/Types.h"
#include "items/weapons/WeaponSettings.h"
#include "net/time/GameTime.h"

namespace engine {
class LayoutRegistry;
}

namespace battle {

struct AimingState;
struct WeaponAttributesState;
struct WeaponInterpolatedState;
struct WeaponPredictedState;

// On firearms, sent only to their owner: every shot kicks the view, and the weapon relative to the view. Both
// velocities decay, and so does the offset by which they have moved the aim. In degrees and degrees a second.
struct Recoil {
  engine::Xorshift32 RandomGenerator;
  engine::Vec3 ViewKickVelocity;  // pitch, yaw and roll
  engine::Vec2 GunKickVelocity;   // pitch and yaw
};
void RegisterRecoilLayout(engine::LayoutRegistry& layouts);

// The strength of a weapon's recoil. Vectors are pitch and yaw; up is negative. Decays are rates a second.
struct RecoilSettings {
  uint32_t RecoilSeed = 0;  // the same kicks after every pull of the trigger
  engine::Vec2 ViewKickVelocityMin;
  engine::Vec2 ViewKickVelocityMax;
  float ViewKickOffsetDecay = 0;
  float ViewKickVelocityDecay = 0;
  engine::Vec2 ViewKickRollVelocityMinMax;
  float ViewKickRollSpringForce = 0;
  float ViewKickRollDamping = 0;
  float ViewKickRollMinMagnitude = 0;
  engine::Vec2 GunKickVelocityMin;
  engine::Vec2 GunKickVelocityMax;
  float GunKickOffsetDecay = 0;
  float GunKickVelocityDecay = 0;

  static RecoilSettings CreateFrom(const items::RecoilSettingsData& data);
  // The random generator as it is before the first shot.
  engine::Xorshift32 CreateRandomGenerator() const;
};

// Call it once a tick, after UpdateConeOfFire. Only an active weapon, one in hand, moves the aim.
// `hipFireDestabilization` is a factor for shots from the hip.
void UpdateRecoil(Recoil& recoil, AimingState& aiming, const RecoilSettings& settings,
                  const WeaponInterpolatedState& state, const WeaponPredictedState& predictedState,
                  const WeaponAttributesState& attributes, bool isActive, float hipFireDestabilization,
                  const net::GameTime& time);

}  // namespace battle
