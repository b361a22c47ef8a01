#pragma once

#include <cstdint>

#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/LocomotionState.h"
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

// The stamina of the legs, for running and jumping. After it has run out, the character only walks slowly until some
// time has passed and the stamina is above LowStaminaLevel.
struct LegsStaminaState {
  float Stamina = -1;         // negative until the server has sent the value
  uint32_t DepletedTick = 0;  // when the stamina ran out; 0 while there is some
  // The fields below are not sent.
  float MaxStamina = 0;
  float LowStaminaLevel = 0;   // stamina that has run out can be used again above this level
  uint32_t NotEnoughTick = 0;  // when the character last needed more stamina than it had

  bool IsInitialized() const { return Stamina >= 0; }
  bool IsDepleted() const { return DepletedTick != 0 && Stamina <= LowStaminaLevel; }
  bool IsFull() const { return Stamina >= MaxStamina; }
  bool CanMove(bool isMoving, float burnRate) const {
    return burnRate == 0 || (!IsDepleted() && (isMoving ? Stamina > 0 : Stamina >= burnRate));
  }
  bool CanJump(float duration, float burnRate) const { return !IsDepleted() && Stamina >= duration * burnRate; }
};

// The stamina of the arms, for looking through a sight.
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

// The activities of a character in one tick that cost or restore stamina.
struct Effort {
  const CharacterAttributesState& Attributes;
  const items::CharacterSettingsData& Settings;
  const LocomotionState& Locomotion;
  const LocomotionInput& Input;

  float BurnRate() const;  // both rates are amounts a second
  float RestoreRate() const;
};

// Call these once a tick. Clients change nothing before the server's first value has arrived. `cooldown` is in seconds.
void UpdateLegsStamina(LegsStaminaState& legs, const Effort& effort, bool isAuthoritative, bool isInfinite,
                       float cooldown, const net::GameTime& time);
void UpdateArmsStamina(ArmsStaminaState& arms, const CharacterAttributesState& attributes, bool isAiming,
                       bool isAuthoritative, bool isInfinite, float cooldown, const net::GameTime& time);
void DecreaseLegsStaminaAmount(LegsStaminaState& legs, float amount, uint32_t tick);

}  // namespace StaminaUtils
}  // namespace battle
