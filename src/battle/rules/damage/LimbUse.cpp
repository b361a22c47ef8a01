/*
 * Tells from a character's current state whether its limbs are in use. The static functions answer
 * for this moment, while the others compare with what the LimbUse remembers, so that one jump,
 * throw or shot counts once. Shots, blows and throws share LastFireTick.
 */
#include "battle/rules/damage/LimbUse.h"

#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/state/WeaponState.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"

namespace battle {

using engine::Entity;

bool LimbUse::HasJumped(const engine::World& world, Entity character) {
  const auto* locomotion = world.Get<LocomotionState>(character);
  const bool isJumping = locomotion && locomotion->Phase == LocomotionPhase::Jump;
  // The exchange stores the new phase on every call, so a jump counts on its first call only, and
  // leaving the jump phase makes the next one count.
  return !std::exchange(IsJumped, isJumping) && isJumping;
}

bool LimbUse::HasThrown(const engine::World& world, Entity character) {
  const auto* state = world.Get<CharacterState>(character);
  if (!state || state->Action != CharacterBase::Action::ThrowAttack || state->ActionStartTick <= LastFireTick)
    return false;
  LastFireTick = state->ActionStartTick;
  return true;
}

int32_t LimbUse::TakeShot(const engine::World& world, Entity character, bool isMelee) {
  const auto* link = world.Get<WeaponLink>(character);
  const auto* state = link ? world.Get<WeaponInterpolatedState>(link->Value) : nullptr;
  if (!state || world.Has<MeleeWeaponTag>(link->Value) != isMelee || state->FireTick <= LastFireTick) return -1;
  // With LastFireTick 0 the shot may be older than this record: FireTick 500 is stored and -1
  // returned, then a shot at 530 returns its projectiles.
  return std::exchange(LastFireTick, state->FireTick) != 0 ? state->FireProjectilesCount : -1;
}

bool LimbUse::IsSprinting(const engine::World& world, Entity character) {
  const auto* state = world.Get<CharacterState>(character);
  return state && state->ControlModeType == ControlModeType::Sprint;
}

bool LimbUse::IsAimingDownSight(const engine::World& world, Entity character) {
  const auto* state = world.Get<CharacterState>(character);
  return state && (state->ControlModeType == ControlModeType::AimDownSight ||
                   state->ControlModeType == ControlModeType::ThirdPersonAimDownSight);
}

float LimbUse::GetWalkIntensity(const engine::World& world, Entity character) {
  const auto* locomotion = world.Get<LocomotionState>(character);
  if (!locomotion || locomotion->CurrentMaxMoveSpeed == 0) return 0;
  const engine::Vec3 velocity = locomotion->CurrentVelocity;
  const float speed = Length(engine::Vec2{velocity.x, velocity.z});
  // Vertical speed is left out. At 3 of at most 6 the result is 0.5; up to the threshold it is 0.
  return speed > locomotion->MoveSpeedThreshold ? speed / locomotion->CurrentMaxMoveSpeed : 0;
}

}  // namespace battle
