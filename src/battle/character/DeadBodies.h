#pragma once

#include <cstdint>

#include "battle/damage/Health.h"
#include "engine/entity/Entity.h"

namespace engine {
class CommandBuffer;
class World;
}  // namespace engine

// What players can do with the dead.
namespace battle::CharacterUtils {

// Of the parts that can be cut off.
int32_t CalculateSurvivedBodyPartsCount(const BodyPartsList& bodyParts);
// From now on players can search the body. For one that lies still; again it does nothing.
void MakeDeadBodyInteractable(engine::CommandBuffer& commands, const engine::World& world, engine::Entity character);

}  // namespace battle::CharacterUtils
