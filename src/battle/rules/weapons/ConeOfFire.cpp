/*
 * Computes a firearm's spread angle tick by tick. The grip selects the settings, the weapon's
 * attributes narrow their limits, and the old angle is carried over when the grip changes.
 * Movement, turning, aiming changes and shots then widen the cone, time narrows it, and the result
 * is limited and rounded last.
 */
#include "battle/rules/weapons/ConeOfFire.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/WeaponState.h"
#include "engine/base/DetMath.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/replication/LayoutRegistry.h"

namespace battle {

namespace {

constexpr float kDegreesPerRadian = 57.29578f;

// The cooldown time becomes a speed: a MaxAngle of 6 degrees and a cooldown of 2 seconds give 3
// degrees a second. A cooldown of zero or less would make the division useless, so 1 degree a
// second is used.
ConeOfFireSettings::Settings CreateSettingsFrom(const items::ConeOfFireSettingsData::Settings& data) {
  return {.MinAngle = data.MinAngle,
          .MaxAngle = data.MaxAngle,
          .MovementIncreaseFactor = data.MovementIncreaseFactor,
          .RotationIncreaseFactorPerAngle = data.RotationIncreaseFactorPerAngle,
          .ChangeAimingModeIncrease = data.ChangeAimingModeIncrease,
          .ShotIncrease = data.ShotIncrease,
          .DecreaseVelocity = data.CooldownTime > 0 ? data.MaxAngle / data.CooldownTime : 1};
}

const ConeOfFireSettings::Settings& SettingsFor(const ConeOfFireSettings& settings, Weapon::GripMode grip) {
  return IsAimed(grip) ? settings.AimDownSightGripSettings : settings.NormalGripSettings;
}

// Attributes can only narrow the limits of the settings: 1 to 6 with attributes of 2 to 10 gives 2
// to 6.
core::MinMaxRange RangeOf(const ConeOfFireSettings::Settings& settings, const WeaponAttributesState& attributes) {
  return {std::max(settings.MinAngle, attributes.ConeOfFireMinAngle),
          std::min(settings.MaxAngle, attributes.ConeOfFireMaxAngle)};
}

// Moves the angle from the last range to the same relative place in the current one. Returns the lower end if one of
// the ranges has no width.
float RemapAngle(float value, const core::MinMaxRange& last, const core::MinMaxRange& current) {
  constexpr float kNoWidth = 1e-4f;
  if (std::abs(current.Min - current.Max) <= kNoWidth || std::abs(last.Min - last.Max) <= kNoWidth) return current.Min;
  // For example, 3 lies a quarter of the way through 2 to 6, so in a range of 1 to 3 it becomes
  // 1.5.
  return current.Min + (current.Max - current.Min) * ((value - last.Min) / (last.Max - last.Min));
}

float TurnedAngle(const AimingState& aiming) {
  const float dot =
      Dot(engine::Normalize(engine::ForwardOf(aiming.LastAimRotation())), engine::Normalize(aiming.GetLookDirection()));
  // Rounding can push the dot product of two unit vectors slightly past 1, where the arc cosine
  // has no value.
  return engine::det::Acos(std::clamp(dot, -1.0f, 1.0f)) * kDegreesPerRadian;
}

}  // namespace

void RegisterConeOfFireLayout(engine::LayoutRegistry& layouts) {
  // The factor for Value must match the Trim in UpdateConeOfFire; otherwise an owner's predicted
  // angle and the received one would differ by rounding alone.
  layouts.Component<ConeOfFire>("ConeOfFire")
      .Field("Random", &ConeOfFire::Random)
      .Field("Value", &ConeOfFire::Value, engine::Factor(1000))
      .KeepOn(engine::Copies::Predicted)
      .SendTo(engine::Copies::Predicted);
}

ConeOfFireSettings ConeOfFireSettings::CreateFrom(const items::ConeOfFireSettingsData& data) {
  return {CreateSettingsFrom(data.NormalGripSettings), CreateSettingsFrom(data.AimDownSightGripSettings)};
}

void UpdateConeOfFire(ConeOfFire& coneOfFire, const ConeOfFireSettings& settings, const WeaponInterpolatedState& state,
                      const WeaponAttributesState& attributes, const AimingState& aiming, float speed,
                      const net::GameTime& time) {
  const ConeOfFireSettings::Settings& grip = SettingsFor(settings, state.GripMode);
  const core::MinMaxRange range = RangeOf(grip, attributes);
  const bool isGripChanged = state.LastGripMode != state.GripMode;
  float value = coneOfFire.Value;
  // Done before the increases, which are meant for the new grip's range.
  if (isGripChanged) value = RemapAngle(value, RangeOf(SettingsFor(settings, state.LastGripMode), attributes), range);

  float increase = speed > 0.1f ? grip.MovementIncreaseFactor * speed : 0;
  const float turned = TurnedAngle(aiming);
  if (turned > 0.01f) increase += grip.RotationIncreaseFactorPerAngle * turned;
  if (isGripChanged) increase += grip.ChangeAimingModeIncrease;
  // True only in the tick of the shot, so FireTick must have been set before this call.
  if (state.FireTick == time.Tick) increase += grip.ShotIncrease;
  if (increase > 0) value += increase;
  // The increases above are amounts per tick, while this one is per second: 3 degrees a second
  // take off 0.06 in a tick of 0.02 seconds.
  value -= grip.DecreaseVelocity * time.TickDuration;

  const float stabilization = attributes.ConeOfFireStabilizationMultiplier;  // 0 until the attributes are known
  // A multiplier of 2 halves the upper limit, from 6 to 3 degrees.
  const float widest = stabilization > 0 ? range.Max / stabilization : range.Max;
  // The lower limit is applied last and so wins if the two cross.
  value = std::max(value < widest ? value : widest, range.Min);
  coneOfFire.Value = core::Quantization::Trim(value, 1000);
}

}  // namespace battle
