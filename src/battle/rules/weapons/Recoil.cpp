/*
 * Turns shots into random kicks of the view and the gun, and lets these kicks move the aim over
 * the following ticks. UpdateRecoil is the entry point: it drops velocities whose offset is being
 * reset, adds a kick in the tick of a shot, and then moves the aim if the weapon is active.
 * Velocities live in the weapon's Recoil and the offsets they cause in the AimingState, so both
 * carry over from tick to tick. Both are quantized after each move.
 */
#include "battle/rules/weapons/Recoil.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/WeaponState.h"
#include "engine/base/DetMath.h"
#include "engine/replication/LayoutRegistry.h"

namespace battle {

using engine::Vec2;

namespace {

// Used for trimming in MoveAim and for the replicated fields alike. The two must stay equal, or
// the owner would go on predicting from other velocities than the ones that are sent.
constexpr float kSteps = 10'000;

struct KickRange {
  Vec2 min, max;
};

// Design data may have minimum and maximum swapped, and gives upward kicks as positive pitch.
KickRange RangeOf(float pitchMin, float pitchMax, float yawMin, float yawMax) {
  // After sorting, the minimum is never above the maximum. Negation turns the order round, so the
  // higher pitch gives the minimum: 2 and 5, in either order, become -5 to -2.
  const auto [lowPitch, highPitch] = std::minmax(pitchMin, pitchMax);
  const auto [lowYaw, highYaw] = std::minmax(yawMin, yawMax);
  return {{-highPitch, lowYaw}, {-lowPitch, highYaw}};
}

// Stops a movement that is too small to be noticed.
void Settle(float& offset, float& velocity) {
  // Both must be small: an offset that passes 0 at speed keeps moving. Exponential decay alone
  // would hardly reach the exact 0 at which the update functions return early.
  if (std::abs(offset) < 0.1f && std::abs(velocity) < 0.1f) offset = velocity = 0;
}

// The offset moves by the old velocity, which decays afterwards. From an offset of 0, a velocity
// of 10, a decay of 5 and a tick of 0.02 s give an offset of 0.2 and a velocity of about 9.05.
void UpdateKick(float offsetDecay, float velocityDecay, float duration, float& offset, float& velocity) {
  if (offset == 0 && velocity == 0) return;
  offset = offset * engine::det::Exp(-offsetDecay * duration) + velocity * duration;
  velocity *= engine::det::Exp(-velocityDecay * duration);
  Settle(offset, velocity);
}

// Moves the view's roll back to 0 like a damped spring.
void UpdateViewRoll(float force, float damping, float duration, float& offset, float& velocity) {
  constexpr float kStep = 0.01f;
  if (offset == 0 && velocity == 0) return;
  // Long ticks are cut into steps of at most 0.01 s, which keeps a stiff spring from overshooting:
  // 0.025 s runs as 0.01, 0.01 and 0.005.
  for (; duration > 0; duration -= kStep) {
    const float step = std::min(duration, kStep);
    // The velocity changes first, and the offset then uses the new one. Stepping both from their
    // old values would tend to feed energy into the spring.
    velocity += step * (-offset * force - velocity * damping);
    offset += step * velocity;
    Settle(offset, velocity);
  }
}

// Stabilization divides the range, so larger values weaken the kick, and 0 must not get here. For
// -5 to -2, a divisor of 2 and a draw of 0.5, the result is -1.75.
Vec2 DrawKick(engine::Xorshift32& random, Vec2 min, Vec2 max, Vec2 stabilization) {
  const auto draw = [&](float from, float to, float divisor) {
    return from / divisor + (to / divisor - from / divisor) * random.NextFloat();
  };
  const float pitch = draw(min.x, max.x, stabilization.x);
  return {pitch, draw(min.y, max.y, stabilization.y)};
}

// A roll below the minimum magnitude is raised to it and keeps its sign: with a minimum of 3, -1
// becomes -3, while exactly 0 stays 0. The weakening comes last and may go below the minimum: -8
// against an offset of 2 becomes -0.5.
float DrawRoll(engine::Xorshift32& random, const RecoilSettings& settings, float offset) {
  const auto [low, high] = settings.ViewKickRollVelocityMinMax;
  float roll = low + (high - low) * random.NextFloat();
  if (settings.ViewKickRollMinMagnitude > std::abs(roll))
    roll = roll == 0 ? 0 : std::copysign(settings.ViewKickRollMinMagnitude, roll);
  return roll * offset < 0 ? roll * 0.0625f : roll;  // weak when it goes against the current roll
}

// Pitch and yaw velocities add up over quick shots, but the roll velocity is replaced. A shot
// draws five numbers: view pitch, view yaw, roll, gun pitch, gun yaw. Another order or count
// changes the pattern of every weapon.
void AddShot(Recoil& recoil, const RecoilSettings& settings, Vec2 stabilization, float rollOffset) {
  engine::Xorshift32& random = recoil.RandomGenerator;
  const Vec2 view = DrawKick(random, settings.ViewKickVelocityMin, settings.ViewKickVelocityMax, stabilization);
  recoil.ViewKickVelocity.x += view.x;
  recoil.ViewKickVelocity.y += view.y;
  recoil.ViewKickVelocity.z = DrawRoll(random, settings, rollOffset);
  recoil.GunKickVelocity += DrawKick(random, settings.GunKickVelocityMin, settings.GunKickVelocityMax, stabilization);
}

void MoveAim(Recoil& recoil, AimingState& aiming, const RecoilSettings& settings, float duration) {
  const auto moveView = [&](float& offset, float& velocity) {
    UpdateKick(settings.ViewKickOffsetDecay, settings.ViewKickVelocityDecay, duration, offset, velocity);
  };
  const auto moveGun = [&](float& offset, float& velocity) {
    UpdateKick(settings.GunKickOffsetDecay, settings.GunKickVelocityDecay, duration, offset, velocity);
  };
  moveView(aiming.OffsetPitch, recoil.ViewKickVelocity.x);
  moveView(aiming.OffsetYaw, recoil.ViewKickVelocity.y);
  UpdateViewRoll(settings.ViewKickRollSpringForce, settings.ViewKickRollDamping, duration, aiming.ViewRollOffset,
                 recoil.ViewKickVelocity.z);
  moveGun(aiming.LocalAimOffsetPitch, recoil.GunKickVelocity.x);
  moveGun(aiming.LocalAimOffsetYaw, recoil.GunKickVelocity.y);
  // Trimmed last, so that the next tick starts from values that replication can carry.
  recoil.ViewKickVelocity = core::Quantization::Trim(recoil.ViewKickVelocity, kSteps);
  recoil.GunKickVelocity = core::Quantization::Trim(recoil.GunKickVelocity, kSteps);
  aiming.QuantizeOffsetAngles();
}

}  // namespace

void RegisterRecoilLayout(engine::LayoutRegistry& layouts) {
  layouts.Component<Recoil>("Recoil")
      .Field("RandomGenerator", &Recoil::RandomGenerator)
      .Field("ViewKickVelocity", &Recoil::ViewKickVelocity, engine::Factor(kSteps))
      .Field("GunKickVelocity", &Recoil::GunKickVelocity, engine::Factor(kSteps))
      .KeepOn(engine::Copies::Predicted)
      .SendTo(engine::Copies::Predicted);
}

RecoilSettings RecoilSettings::CreateFrom(const items::RecoilSettingsData& data) {
  const KickRange view = RangeOf(data.ViewKickPitchVelocityMin, data.ViewKickPitchVelocityMax,
                                 data.ViewKickYawVelocityMin, data.ViewKickYawVelocityMax);
  const KickRange gun = RangeOf(data.GunKickPitchVelocityMin, data.GunKickPitchVelocityMax, data.GunKickYawVelocityMin,
                                data.GunKickYawVelocityMax);
  // Sorted like the other ranges but not negated, because only pitch has its sign turned.
  const auto [lowRoll, highRoll] = std::minmax(data.ViewKickRollVelocityMin, data.ViewKickRollVelocityMax);
  return {.RecoilSeed = data.RecoilSeed,
          .ViewKickVelocityMin = view.min,
          .ViewKickVelocityMax = view.max,
          .ViewKickOffsetDecay = data.ViewKickOffsetDecay,
          .ViewKickVelocityDecay = data.ViewKickVelocityDecay,
          .ViewKickRollVelocityMinMax = {lowRoll, highRoll},
          .ViewKickRollSpringForce = data.ViewKickRollSpringForce,
          .ViewKickRollDamping = data.ViewKickRollDamping,
          .ViewKickRollMinMagnitude = data.ViewKickRollMinMagnitude,
          .GunKickVelocityMin = gun.min,
          .GunKickVelocityMax = gun.max,
          .GunKickOffsetDecay = data.GunKickOffsetDecay,
          .GunKickVelocityDecay = data.GunKickVelocityDecay};
}

engine::Xorshift32 RecoilSettings::CreateRandomGenerator() const {
  // A xorshift generator can't leave a state of 0, so a seed of 0 is replaced by a fixed one.
  // Weapons without a seed share its sequence.
  return engine::Xorshift32::FromSeed(RecoilSeed == 0 ? 0xBAAAAAAD : RecoilSeed);
}

void UpdateRecoil(Recoil& recoil, AimingState& aiming, const RecoilSettings& settings,
                  const WeaponInterpolatedState& state, const WeaponPredictedState& predictedState,
                  const WeaponAttributesState& attributes, bool isActive, float hipFireDestabilization,
                  const net::GameTime& time) {
  // Velocity left from earlier shots would push the offset away again. This comes before the new
  // shot, so a kick of this same tick survives. The gun's velocity isn't touched.
  if (aiming.ResetOffsetYaw) recoil.ViewKickVelocity.y = 0;
  if (aiming.ResetOffsetPitch) recoil.ViewKickVelocity.x = 0;
  if (state.FireTick == time.Tick) {
    // Only the first shot of a burst restarts the sequence. If the trigger is pulled at tick 100
    // and shots fall at 100, 106 and 112, the last two continue it.
    if (predictedState.FireStartTick == state.FireTick) recoil.RandomGenerator = settings.CreateRandomGenerator();
    // The factor multiplies a divisor, so from the hip 0.5 doubles the kick.
    const float hip = IsAimed(state.GripMode) ? 1 : hipFireDestabilization;
    const float vertical = attributes.VerticalRecoilStabilizationMultiplier * hip;
    const float horizontal = attributes.HorizontalRecoilStabilizationMultiplier * hip;
    // Values of 0 or less count as 1, meaning no stabilization, which keeps DrawKick from dividing
    // by 0.
    AddShot(recoil, settings, {vertical > 0 ? vertical : 1, horizontal > 0 ? horizontal : 1}, aiming.ViewRollOffset);
  }
  // While the weapon is inactive its velocities don't decay either; they stay as they are until it
  // is active again.
  if (isActive) MoveAim(recoil, aiming, settings, time.TickDuration);
}

}  // namespace battle
