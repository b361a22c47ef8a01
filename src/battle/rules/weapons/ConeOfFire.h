#pragma once

#include "engine/base/Random.h"
#include "items/weapons/WeaponSettings.h"
#include "net/time/GameTime.h"

namespace engine {
class LayoutRegistry;
}

namespace battle {

struct AimingState;
struct WeaponAttributesState;
struct WeaponInterpolatedState;

// On firearms, sent only to their owner: how far the first shot after a pull of the trigger may deviate. The cone
// widens while the shooter moves, turns and fires, and narrows with time.
struct ConeOfFire {
  engine::Xorshift32 Random;  // also spreads pellets
  float Value = 0;            // degrees of the full cone, in steps of 1/1000
};
void RegisterConeOfFireLayout(engine::LayoutRegistry& layouts);

// The limits of a cone of fire, and how fast it changes. Angles are degrees.
struct ConeOfFireSettings {
  struct Settings {
    float MinAngle = 0;
    float MaxAngle = 0;
    float MovementIncreaseFactor = 0;          // per tick and metre a second
    float RotationIncreaseFactorPerAngle = 0;  // per degree that the aim has turned
    float ChangeAimingModeIncrease = 0;
    float ShotIncrease = 0;
    float DecreaseVelocity = 0;  // per second
  };

  Settings NormalGripSettings;
  Settings AimDownSightGripSettings;

  static ConeOfFireSettings CreateFrom(const items::ConeOfFireSettingsData& data);
};

// Call it once a tick, after the weapon's own update.
void UpdateConeOfFire(ConeOfFire& coneOfFire, const ConeOfFireSettings& settings, const WeaponInterpolatedState& state,
                      const WeaponAttributesState& attributes, const AimingState& aiming, float speed,
                      const net::GameTime& time);

}  // namespace battle
