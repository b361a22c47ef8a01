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

// Rules for searching the bodies of characters.
namespace battle::CharacterUtils {

void RegisterConfigVars(core::ConfigVarManager& vars);
// Whether players can search characters that are alive.
bool IsLootAliveCharactersEnabled();

// Counts the parts that can be cut off and are still there.
int32_t CalculateSurvivedBodyPartsCount(const BodyPartsList& bodyParts);
// Allows players to search the character.
void MakeInteractable(engine::CommandBuffer& commands, engine::Entity character);
// Allows players to search a body that lies still, and to cut parts off it. Does nothing for a body that players can
// search already.
void MakeDeadBodyInteractable(engine::CommandBuffer& commands, const engine::World& world, engine::Entity character);

}  // namespace battle::CharacterUtils
