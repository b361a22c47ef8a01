#pragma once

#include <cstdint>

#include "battle/rules/damage/Health.h"
#include "engine/entity/Entity.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class CommandBuffer;
class World;
}  // namespace engine

// What players can do with the bodies of others.
namespace battle::CharacterUtils {

void RegisterConfigVars(core::ConfigVarManager& vars);
// Else they have to be dead.
bool IsLootAliveCharactersEnabled();

// Of the parts that can be cut off.
int32_t CalculateSurvivedBodyPartsCount(const BodyPartsList& bodyParts);
// From now on players can search the character.
void MakeInteractable(engine::CommandBuffer& commands, engine::Entity character);
// The same for a body that lies still; again it does nothing.
void MakeDeadBodyInteractable(engine::CommandBuffer& commands, const engine::World& world, engine::Entity character);

}  // namespace battle::CharacterUtils
