/*
 * Computes, once per predicted tick, how far a player's sights drift from the point of aim.
 * UpdateSway turns the time since the last switch of aiming into a weight, advances a wave counter
 * and derives yaw and pitch from that counter, the walking speed and the stamina of the arms. The
 * results go to AimingState::Sway, with the weight apart from the offsets. Clients also keep each
 * tick's sway through KeepState.
 */
#include "battle/rules/weapons/WeaponAdsAnimationSystem.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterStamina.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/KeptState.h"
#include "battle/rules/state/WeaponState.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/base/DetMath.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/replication/Net.h"
#include "engine/replication/Replicas.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;
namespace det = engine::det;

namespace {

constexpr float kInfluenceSwitchSpeed = 4;  // per second: the sway comes and goes within a quarter of a second
// The wave counter wraps at 12 pi. That is a whole number of periods of sin(counter), of sin(2 *
// counter) and of the dip, which repeats every 3 pi, so none of these jumps at the wrap.
constexpr float kPi12 = 37.699112f;
constexpr float kPi6 = 18.849556f;
constexpr float kQuarterPi = 0.7853982f;

using Settings = items::WeaponAnimationSettingsData::WeaponAdsAnimationSettingsData;

float Trim(float value) {
  return core::Quantization::Trim(value, 10'000.0f);
}

// Returns how far tired arms have sunk or risen, from -1 to 1. They do so every few seconds.
float GetDip(float counter, float dumpingRate) {
  // In the first quarter pi of a cycle the dip rises in a straight line from 0 to 1, then it
  // swings as a cosine that dies away. For a counter of 0 the phase is -pi/4 and the result 0; for
  // pi/16 it is -pi/8 and 0.5; for pi/8 it is 0 and 1.
  const float phase = std::fmod(2 * counter, kPi6) - kQuarterPi;
  return phase < 0 ? phase / kQuarterPi + 1 : det::Cos(phase) * det::Exp(-phase * dumpingRate);
}

}  // namespace

void WeaponAdsAnimationSystem::Describe(engine::TypeBuilder<WeaponAdsAnimationSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void WeaponAdsAnimationSystem::Place(engine::SystemPlace& p) {
  p.In("PredictionSystemGroup").After("WeaponUpdateSystem").NeedsServices().Requires<net::GlobalGameTime>();
}

void WeaponAdsAnimationSystem::InjectFrom(engine::Scope& scope) {
  _settings = scope.Get<BattleSession>()
                  .GetLoadableRepositoryManager()
                  .GetRepository<items::IWeaponAnimationSettingsDataRepository>()
                  ->GetData()
                  .AdsAnimationSettingsData;
}

void WeaponAdsAnimationSystem::OnCreate() {
  // UpdateSway dereferences the aiming, character, locomotion, stamina and weapon link components
  // unchecked and relies on this query for them.
  _characters = NewQuery()
                    .All<AimingState, CharacterState, CharacterAttributesState, LocomotionState, ArmsStaminaState>()
                    .All<WeaponLink, engine::Predicted>()
                    .None<CharacterBotOwner, IsDeadState>();
}

void WeaponAdsAnimationSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  Each(_characters, [&](Entity character) {
    if (!world.Net().ShouldPredict(character, tick)) return;
    UpdateSway(character);
    // Comes after UpdateSway, so that the sway kept for this tick is the new one.
    if (world.IsClient()) KeepState(world, character, tick, world.Get<AimingState>(character)->Sway);
  });
}

void WeaponAdsAnimationSystem::UpdateSway(Entity character) const {
  engine::World& world = GetWorld();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  AimingState& aiming = *world.Get<AimingState>(character);
  AimingSway& sway = aiming.Sway;
  const bool isAiming = world.Get<CharacterState>(character)->ControlModeType == ControlModeType::AimDownSight;
  // The weight below is computed from the tick of the last switch, so that tick is stored only
  // when the mode changes.
  if (sway.AdsModeActive != isAiming) {
    sway.AdsModeActive = isAiming;
    sway.AdsOffsetTick = time.Tick;
  }
  // The sway has faded out completely. The counter goes back to 0, so the next aiming starts at
  // the beginning of the waves.
  if (!isAiming && sway.AdsOffsetMultiplier == 0) {
    sway.AdsOffsetYaw = sway.AdsOffsetPitch = aiming.AdsOffsetCounter = 0;
    return;
  }

  // 0.125 seconds after a switch the progress is 0.5, which gives half the weight both on the way
  // in and on the way out.
  const float progress = time.DurationSinceTick(sway.AdsOffsetTick) * kInfluenceSwitchSpeed;
  float weight = std::clamp(isAiming ? progress : 1 - progress, 0.0f, 1.0f);
  const auto* sight = world.Get<WeaponAimingSettings>(world.Get<WeaponLink>(character)->Value);
  // Stronger sights sway less: a magnification of 4 halves the weight. The test for a positive
  // value also guards the division.
  if (sight && sight->Magnification > 0) weight *= sight->AdsAnimationMultiplier / std::sqrt(sight->Magnification);
  const ArmsStaminaState& arms = *world.Get<ArmsStaminaState>(character);
  const bool isExhausted = arms.Stamina <= 0;
  // Starts again from 0 when the stamina runs out, so that the larger movements of tired arms come
  // in gradually.
  if (isExhausted)
    weight *= std::clamp(time.DurationSinceTick(arms.DepletedTick) * _settings.VelocityMultiplier, 0.0f, 1.0f);
  sway.AdsOffsetMultiplier = Trim(weight);
  aiming.AdsOffsetCounter =
      Trim(std::fmod(aiming.AdsOffsetCounter + time.TickDuration * _settings.VelocityMultiplier, kPi12));

  const float counter = aiming.AdsOffsetCounter;
  const LocomotionState& locomotion = *world.Get<LocomotionState>(character);
  const float speed = Length(engine::Vec2{locomotion.CurrentVelocity.x, locomotion.CurrentVelocity.z});
  const bool isMoving = speed > locomotion.MoveSpeedThreshold;
  float yaw = 0, pitch = 0;
  // Walking replaces the figure of eight. At 2 of 4 units of speed a rested player gets half the
  // range, an exhausted one the full range. The absolute value makes the pitch bob once for each
  // step to either side.
  if (isMoving) {
    const float maxSpeed = locomotion.CurrentMaxMoveSpeed;
    const float intensity = isExhausted ? 1 : maxSpeed > 0 ? speed / maxSpeed : 0;
    const float step = det::Sin(2 * counter) * intensity;
    yaw += step * _settings.MoveOffsetYawRange;
    pitch += std::abs(step) * _settings.MoveOffsetPitchRange;
  } else if (isExhausted) {  // the sights move in a figure of eight
    yaw += det::Sin(counter) * _settings.OffsetYawRange;
    pitch += det::Sin(2 * counter) * _settings.OffsetPitchRange;
  }
  if (isExhausted)
    pitch += GetDip(counter, _settings.DumpingRate) * _settings.DumpingDistance +
             det::Sin(counter * 6 * _settings.NoiseIntensity) * _settings.NoiseInfluence;
  // The offsets are stored without the weight; a reader has to apply AdsOffsetMultiplier.
  sway.AdsOffsetYaw = Trim(yaw);
  sway.AdsOffsetPitch = Trim(pitch);
}

}  // namespace battle
