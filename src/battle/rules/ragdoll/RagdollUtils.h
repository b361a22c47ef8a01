#pragma once

#include "battle/rules/state/CharacterState.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "items/model/DamageData.h"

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

// Chooses how a character falls after a hit from that direction: sets the type of its death and the side of the hit.
void SetRagdollDeadState(engine::Vec3 impactDirection, const engine::Quat& characterRotation,
                         items::DamageImpactType damageImpactType, IsDeadState& isDeadState);
// True for damage without a direction, such as radiation.
bool IsImpactUndirected(items::DamageImpactType impactType);
IsDeadState::AnimationSide GetImpactSideFromDirection(engine::Vec3 impactDirection, const engine::Quat& selfRotation);
IsDeadState::AnimationSide GetImpactSideFromYaw(float yaw);  // degrees

// Lets physics move a resting ragdoll again.
void WakeUpRagdoll(engine::CommandBuffer& commands, engine::Entity character, engine::Entity ragdoll);

}  // namespace battle::RagdollUtils
