/*
 * Sets the attack input of a bot in the turns in which its weapon's fire mode calls for a shot.
 * FiringRhythm keeps delays and burst counts between turns, so one MakeAShot has to serve the same
 * bot from turn to turn.
 */
#include "ai/actions/MakeAShot.h"

#include "engine/base/Numeric.h"
#include "items/components/FirearmComponent.h"

namespace ai {

bool FiringRhythm::IsDue(const AIAgent& agent, engine::FunctionRef<float()> draw) {
  switch (agent.WeaponInfo.ActiveSettings()->FiringSettings.FireMode) {
    case items::WeaponFireMode::Single:
      return IsSingleShotDue(agent, draw);
    case items::WeaponFireMode::Burst:
      return IsBurstDue(agent, draw);
    case items::WeaponFireMode::Auto:
      return true;
    default:
      return false;
  }
}

bool FiringRhythm::IsSingleShotDue(const AIAgent& agent, engine::FunctionRef<float()> draw) {
  const AIWeaponInfo& weapon = agent.WeaponInfo;
  if (!weapon.Firearm()) return false;
  const items::FirearmComponentData& firearm = weapon.Firearm()->Firearm();
  if (agent.DataSource.DurationSinceTick(weapon.LastFireTick()) <
      firearm.ShotDuration + firearm.ChargeDuration + _shotDelay)
    return false;
  // This delay is for the next shot: with a shot duration of 0.1, no charge and a delay of 0.4,
  // that one waits 0.5 seconds.
  _shotDelay = weapon.ActiveSettings()->FiringSettings.AttackDelayRange.Lerp01(draw());
  _burstDelay = 0;
  _burstLength = _burstCounter = 0;
  return true;
}

// Returns true while the trigger has to be held: until the weapon has fired the shots of a burst.
bool FiringRhythm::IsBurstDue(const AIAgent& agent, engine::FunctionRef<float()> draw) {
  const AiFiringSettingsData& settings = agent.WeaponInfo.ActiveSettings()->FiringSettings;
  // The call that ends the pause still returns false; the next burst begins with the call after
  // it.
  if (_burstDelay != 0) {
    if (agent.DataSource.DurationSinceTick(_lastShotTick) > _burstDelay) _burstDelay = 0;
    return false;
  }
  if (agent.WeaponState.LastFireTick > _lastShotTick) {
    _lastShotTick = agent.WeaponState.LastFireTick;
    ++_burstCounter;
  }
  if (_burstLength == 0) {
    // The fraction is cut off: a range of 2 to 5 and a draw of 0.5 give 3.5, so 3 shots.
    _burstLength = engine::TruncToInt32(settings.BurstLengthRange.Lerp01(draw()));
    _burstCounter = 0;
  }
  if (_burstCounter < _burstLength) return true;
  _burstDelay = settings.AttackDelayRange.Lerp01(draw());
  _burstLength = engine::TruncToInt32(settings.BurstLengthRange.Lerp01(draw()));
  _burstCounter = 0;
  return false;
}

bool MakeAShot::Execute(AIAgent& agent) {
  engine::Xorshift32 random = agent.GetRandom();
  if (_rhythm.IsDue(agent, [&random] { return random.NextFloat(); })) {
    _updateProjectileDirection.Execute(agent);
    agent.Inputs.DoAttack = true;
  }
  return true;
}

}  // namespace ai
