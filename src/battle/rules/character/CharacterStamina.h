#pragma once

#include <cstdint>

#include "battle/rules/character/CharacterState.h"
#include "battle/rules/locomotion/LocomotionState.h"
#include "items/components/CharacterComponent.h"
#include "net/time/GameTime.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class LayoutRegistry;
}

namespace battle {

struct CharacterAttributesState;

// What a character has left for going fast and jumping. Empty, it only gives a slow walk until some time has passed and
// a little has come back.
struct LegsStaminaState {
  float Stamina = -1;         // negative until the server has said how much there is
  uint32_t DepletedTick = 0;  // when it ran out; 0 as long as it hasn't
  // Not sent.
  float MaxStamina = 0;
  float LowStaminaLevel = 0;   // from here on it counts again
  uint32_t NotEnoughTick = 0;  // when the character last wanted more than there was

  bool IsInitialized() const { return Stamina >= 0; }
  bool IsDepleted() const { return DepletedTick != 0 && Stamina <= LowStaminaLevel; }
  bool IsFull() const { return Stamina >= MaxStamina; }
  bool CanMove(bool isMoving, float burnRate) const {
    return burnRate == 0 || (!IsDepleted() && (isMoving ? Stamina > 0 : Stamina >= burnRate));
  }
  bool CanJump(float duration, float burnRate) const { return !IsDepleted() && Stamina >= duration * burnRate; }
};

// The same for looking through a sight.
struct ArmsStaminaState {
  float Stamina = -1;
  uint32_t DepletedTick = 0;
  float MaxStamina = 0;
  float LowStaminaLevel = 0;
  uint32_t NotEnoughTick = 0;

  bool IsInitialized() const { return Stamina >= 0; }
  bool IsAvailable() const { return MaxStamina > 0; }
  bool IsDepleted() const { return DepletedTick != 0 && (Stamina <= LowStaminaLevel || MaxStamina == 0); }
  bool IsFull() const { return MaxStamina > 0 && Stamina >= MaxStamina; }
};

void RegisterStaminaLayouts(engine::LayoutRegistry& layouts);

namespace StaminaUtils {

void RegisterConfigVars(core::ConfigVarManager& vars);

// What a character does in one tick, as far as its stamina goes.
struct Effort {
  const CharacterAttributesState& Attributes;
  const items::CharacterSettingsData& Settings;
  const LocomotionState& Locomotion;
  const LocomotionInput& Input;

  float BurnRate() const;  // both are amounts a second
  float RestoreRate() const;
};

// Once a tick. Clients wait for the server's first word. The cooldown is in seconds.
void UpdateLegsStamina(LegsStaminaState& legs, const Effort& effort, bool isAuthoritative, bool isInfinite,
                       float cooldown, const net::GameTime& time);
void UpdateArmsStamina(ArmsStaminaState& arms, const CharacterAttributesState& attributes, bool isAiming,
                       bool isAuthoritative, bool isInfinite, float cooldown, const net::GameTime& time);
void DecreaseLegsStaminaAmount(LegsStaminaState& legs, float amount, uint32_t tick);

}  // namespace StaminaUtils
}  // namespace battle
