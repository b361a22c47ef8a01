#pragma once

#include "battle/rules/character/CharacterState.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "items/damage/DamageData.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class CommandBuffer;
}

namespace battle::RagdollUtils {

void RegisterConfigVars(core::ConfigVarManager& vars);
bool IsRagdollEnabled();
float DeadSpawnedImpactPower();

// How a character falls that was hit from that direction: fills the type of its death and the side of the hit.
void SetRagdollDeadState(engine::Vec3 impactDirection, const engine::Quat& characterRotation,
                         items::DamageImpactType damageImpactType, IsDeadState& isDeadState);
// What has no direction, such as radiation.
bool IsImpactUndirected(items::DamageImpactType impactType);
IsDeadState::AnimationSide GetImpactSideFromDirection(engine::Vec3 impactDirection, const engine::Quat& selfRotation);
IsDeadState::AnimationSide GetImpactSideFromYaw(float yaw);  // degrees

// Has a ragdoll that has come to rest move again.
void WakeUpRagdoll(engine::CommandBuffer& commands, engine::Entity character, engine::Entity ragdoll);

}  // namespace battle::RagdollUtils
