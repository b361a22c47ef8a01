/*
 * Works out each tick how much stamina a character's legs and arms burn or win back. An Effort
 * turns the movement phase, the wanted mode and the speed into rates a second, and the update
 * functions multiply these by the tick's length. DepletedTick switches both states into recovery,
 * which has to outlast a cooldown and climb above LowStaminaLevel before it ends.
 * RegisterConfigVars has to run before the first update, because the updates read the config
 * variable through a pointer that starts as null.
 */
#include "battle/rules/character/CharacterStamina.h"

#include "battle/rules/state/CharacterAttributes.h"
#include "core/config/ConfigVarManager.h"
#include "core/values/MathUtils.h"
#include "engine/math/Vector.h"
#include "engine/replication/LayoutRegistry.h"

namespace battle {

namespace {

// Stamina is kept in hundredths. The layouts use the same factor, so simulated and sent values
// share their steps.
constexpr float kQuantization = 100;

core::ConfigVar* _infiniteStamina;

// Clamps stamina and cuts it to whole steps. Values from the server can arrive a hair too low and mustn't lose a step
// by that.
float Trimmed(float stamina, float maxStamina) {
  // With it 12.33995 becomes 12.34005 and is cut to 12.34; without it a whole step would go and
  // the result would be 12.33.
  constexpr float kHair = 0.0001f;
  return core::Quantization::Trim(core::MathUtils::Clamp(stamina + kHair, 0.0f, maxStamina), kQuantization);
}

// Returns the rate at a speed: from `lower` at the start of the range to `upper` at its end.
float RateAt(const core::MinMaxRange& speeds, float lower, float upper, float speed) {
  return core::MinMaxRange{lower, upper}.Lerp01(speeds.GetMultiplier(speed));
}

bool CanRestoreLegsStamina(const LocomotionState& locomotion) {
  return locomotion.Phase == LocomotionPhase::OnGround || LocomotionUtils::IsOnLadder(locomotion.Phase);
}

// The cooldown counts from DepletedTick, so trying to run meanwhile updates NotEnoughTick but
// doesn't prolong the wait. With a cooldown of 3 s, a restore rate of 10 and a low level of 20,
// the legs recover about 5 s after running out.
void UpdateDepletedLegs(LegsStaminaState& legs, const StaminaUtils::Effort& effort, float cooldown,
                        const net::GameTime& time) {
  if (effort.BurnRate() > 0) legs.NotEnoughTick = time.Tick;
  if (time.Tick < legs.DepletedTick || time.DurationSinceTick(legs.DepletedTick) < cooldown) {
    legs.Stamina = 0;
    return;
  }
  if (CanRestoreLegsStamina(effort.Locomotion))
    legs.Stamina = Trimmed(legs.Stamina + effort.RestoreRate() * time.TickDuration, legs.MaxStamina);
  if (legs.Stamina > legs.LowStaminaLevel) legs.DepletedTick = 0;
}

}  // namespace

void RegisterStaminaLayouts(engine::LayoutRegistry& layouts) {
  layouts.Component<LegsStaminaState>("LegsStaminaState")
      .Field("Stamina", &LegsStaminaState::Stamina, engine::Factor(kQuantization))
      .Field("DepletedTick", &LegsStaminaState::DepletedTick);
  layouts.Component<ArmsStaminaState>("ArmsStaminaState")
      .Field("Stamina", &ArmsStaminaState::Stamina, engine::Factor(kQuantization))
      .Field("DepletedTick", &ArmsStaminaState::DepletedTick);
}

namespace StaminaUtils {

void RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_infiniteStamina,
                         {"character.infinite_stamina", "false", "Enables infinite stamina for characters",
                          core::ConfigVar::Flag::SendToServer});
}

// A jump overrides the wanted mode. Running starts at the rate where walking ends, so the two
// ranges join without a step in the rate.
float Effort::BurnRate() const {
  if (Locomotion.Phase == LocomotionPhase::Jump) return Attributes.LegsStaminaJumpBurnRate;
  const float speed = Length(Input.InputVelocity);
  switch (Input.DesiredMode) {
    case LocomotionMode::Walk:
      return RateAt(Settings.WalkInputSpeedRange, 0, Attributes.WalkStaminaBurnRate, speed);
    case LocomotionMode::Run:
      return RateAt(Settings.RunInputSpeedRange, Attributes.WalkStaminaBurnRate, Attributes.RunStaminaBurnRate, speed);
    case LocomotionMode::Sprint:
      return Attributes.SprintStaminaBurnRate;
    case LocomotionMode::None:
      break;
  }
  return 0;
}

// Uses the speed last applied to the locomotion, whereas BurnRate uses the one the input asks for.
float Effort::RestoreRate() const {
  if (Locomotion.Phase == LocomotionPhase::Jump) return Attributes.LegsStaminaJumpRestoreRate;
  const float speed = Length(Locomotion.LastInputVelocity);
  switch (Input.DesiredMode) {
    case LocomotionMode::Walk:
      return RateAt(Settings.WalkInputSpeedRange, Attributes.LegsStaminaStandRestoreRate,
                    Attributes.LegsStaminaWalkRestoreRate, speed);
    case LocomotionMode::Run:
      return RateAt(Settings.RunInputSpeedRange, Attributes.LegsStaminaWalkRestoreRate,
                    Attributes.LegsStaminaRunRestoreRate, speed);
    case LocomotionMode::Sprint:
      return Attributes.LegsStaminaSprintRestoreRate;
    case LocomotionMode::None:
      break;
  }
  return Attributes.LegsStaminaStandRestoreRate;
}

void UpdateLegsStamina(LegsStaminaState& legs, const Effort& effort, bool isAuthoritative, bool isInfinite,
                       float cooldown, const net::GameTime& time) {
  if (!legs.IsInitialized() && !isAuthoritative) return;
  const float maxStamina = effort.Attributes.LegsStaminaMaxAmount;
  if (maxStamina == 0) return;
  // MaxStamina is still 0 on the first update, which fills the stamina. This test must therefore
  // come before the assignment below.
  if (isInfinite || _infiniteStamina->BoolValue() || legs.MaxStamina == 0) legs.Stamina = maxStamina;
  legs.MaxStamina = maxStamina;
  if (isInfinite || _infiniteStamina->BoolValue()) return;
  legs.LowStaminaLevel = effort.Attributes.LegsStaminaLowLevelAmount;
  if (legs.IsDepleted()) return UpdateDepletedLegs(legs, effort, cooldown, time);

  const bool isActive =
      effort.Input.DesiredMode != LocomotionMode::None || effort.Locomotion.Phase == LocomotionPhase::Jump;
  // A burn below one step counts as none: 0.3 a second over a tick of 1/60 s is 0.005, which is
  // cut to 0, and the legs restore instead.
  const float burnt = isActive ? core::Quantization::Trim(effort.BurnRate() * time.TickDuration, kQuantization) : 0;
  if (burnt > 0) {
    DecreaseLegsStaminaAmount(legs, burnt, time.Tick);
  } else if (CanRestoreLegsStamina(effort.Locomotion)) {
    legs.Stamina = Trimmed(legs.Stamina + effort.RestoreRate() * time.TickDuration, maxStamina);
  }
}

void DecreaseLegsStaminaAmount(LegsStaminaState& legs, float amount, uint32_t tick) {
  legs.Stamina -= amount;
  // Tested before the clamping, and an earlier tick is kept so that the cooldown doesn't start
  // again. Taking 0.5 from 0.3 gives -0.2, which sets DepletedTick; the stamina then becomes 0, as
  // a negative value would mean uninitialized.
  if (legs.Stamina <= 0 && legs.DepletedTick == 0) legs.DepletedTick = tick;
  legs.Stamina = Trimmed(legs.Stamina, legs.MaxStamina);
}

void UpdateArmsStamina(ArmsStaminaState& arms, const CharacterAttributesState& attributes, bool isAiming,
                       bool isAuthoritative, bool isInfinite, float cooldown, const net::GameTime& time) {
  if (!arms.IsInitialized() && !isAuthoritative) return;
  const float maxStamina = attributes.ArmsStaminaMaxAmount;
  // Has to be read before MaxStamina is overwritten. It is also true when the maximum rises from
  // 0, so the arms then start full.
  const bool isFresh = arms.MaxStamina == 0;
  arms.MaxStamina = maxStamina;
  if (isInfinite || _infiniteStamina->BoolValue()) {
    arms.Stamina = maxStamina;
    return;
  }
  // Without a maximum the arms count as depleted, and DepletedTick keeps the first such tick.
  if (maxStamina == 0) {
    arms.Stamina = 0;
    if (arms.DepletedTick == 0) arms.DepletedTick = time.Tick;
    if (isAiming) arms.NotEnoughTick = time.Tick;
    return;
  }
  if (isFresh) arms.Stamina = maxStamina;
  arms.LowStaminaLevel = attributes.ArmsStaminaLowLevelAmount;
  if (arms.IsDepleted()) {
    if (isAiming) arms.NotEnoughTick = time.Tick;  // aiming delays the recovery
    // Unlike for the legs, the cooldown counts from the last attempt to aim, so it starts over
    // with each tick of aiming.
    if (isAiming || time.Tick < arms.NotEnoughTick || time.DurationSinceTick(arms.NotEnoughTick) < cooldown) {
      arms.Stamina = 0;
      return;
    }
  } else if (isAiming) {
    if (arms.Stamina == 0) return;
    // The result is cut, not the burn: 10 less 0.004 becomes 9.99, so even a small burn costs a
    // whole step.
    arms.Stamina = Trimmed(arms.Stamina - attributes.ArmsStaminaAdsBurnRate * time.TickDuration, maxStamina);
    if (arms.Stamina == 0) arms.DepletedTick = arms.NotEnoughTick = time.Tick;
    return;
  }
  arms.Stamina = Trimmed(arms.Stamina + attributes.ArmsStaminaIdleRestoreRate * time.TickDuration, maxStamina);
  // Exactly at the low level the arms still count as depleted.
  if (arms.Stamina > arms.LowStaminaLevel) arms.DepletedTick = 0;
}

}  // namespace StaminaUtils
}  // namespace battle
