/*
 * Holds the config variables for ragdolls and works out from a hit how a dying character falls.
 * The direction of the hit is turned into the character's own space, then into a yaw, then into
 * one of four sides. WakeUpRagdoll only records a request, which CharacterRagdollUpdateSystem
 * carries out.
 */
#include "battle/rules/ragdoll/RagdollUtils.h"

#include "battle/rules/ragdoll/RagdollComponents.h"
#include "core/config/ConfigVarManager.h"
#include "core/values/MathUtils.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"

namespace battle::RagdollUtils {

using items::DamageImpactType;

// Both are null until RegisterConfigVars has run, so the getters below may be called only after
// it.
static core::ConfigVar* _enabled;
static core::ConfigVar* _deadSpawnedImpactPower;

void RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_enabled, {"ragdoll.enabled", "true", "Enables characters ragdoll system"});
  vars.RegisterConfigVar(
      _deadSpawnedImpactPower,
      {"ragdoll.dead_spawned_impact_power", "200",
       "Defines impact power to apply to ragdolls  of dead spawned characters to make corpses variety"});
}

bool IsRagdollEnabled() {
  return _enabled->BoolValue();
}
float DeadSpawnedImpactPower() {
  return _deadSpawnedImpactPower->FloatValue();
}

void SetRagdollDeadState(engine::Vec3 impactDirection, const engine::Quat& characterRotation,
                         DamageImpactType damageImpactType, IsDeadState& isDeadState) {
  isDeadState.DeathType = damageImpactType == DamageImpactType::Explosion ? IsDeadState::AnimationType::Blast
                                                                          : IsDeadState::AnimationType::Impact;
  isDeadState.ImpactSide = IsImpactUndirected(damageImpactType)
                               ? IsDeadState::AnimationSide::FromFront
                               : GetImpactSideFromDirection(impactDirection, characterRotation);
}

bool IsImpactUndirected(DamageImpactType impactType) {
  switch (impactType) {
    case DamageImpactType::Projectile:
    case DamageImpactType::Explosion:
    case DamageImpactType::Hit:
      return false;
    // Also catches types that are added to the enum later: they have no direction until they are
    // listed above.
    default:
      return true;
  }
}

// No direction at all gives FromFront, but a vertical one gives FromBack, since nothing is left of
// it once the height is dropped.
IsDeadState::AnimationSide GetImpactSideFromDirection(engine::Vec3 impactDirection, const engine::Quat& selfRotation) {
  if (impactDirection == engine::Vec3()) return IsDeadState::AnimationSide::FromFront;
  engine::Vec3 heading = Rotate(Inverse(selfRotation), impactDirection);
  heading.y = 0;
  if (NormalizeOrZero(heading) == engine::Vec3()) return IsDeadState::AnimationSide::FromBack;  // straight up or down
  return GetImpactSideFromYaw(core::RotationUtils::GetYaw(engine::Quat::LookRotation(heading)));
}

// Expects a yaw from -180 to 180: -90 is FromLeft, while 270, the same angle, would end as
// FromBack. The borders belong to the left and right sides, so 45 is FromRight and -135 is
// FromLeft.
IsDeadState::AnimationSide GetImpactSideFromYaw(float yaw) {
  if (-45 < yaw && yaw < 45) return IsDeadState::AnimationSide::FromFront;
  if (45 <= yaw && yaw <= 135) return IsDeadState::AnimationSide::FromRight;
  if (-135 <= yaw && yaw <= -45) return IsDeadState::AnimationSide::FromLeft;
  return IsDeadState::AnimationSide::FromBack;
}

void WakeUpRagdoll(engine::CommandBuffer& commands, engine::Entity character, engine::Entity ragdoll) {
  // The bones keep their tags until UpdateWakeUp handles this one and returns them to physics.
  commands.Add(ragdoll, RagdollWakeUpTag());
  commands.Remove<RagdollDisabledTag>(character);
  commands.Remove<RagdollDisabledTag>(ragdoll);
}

}  // namespace battle::RagdollUtils
