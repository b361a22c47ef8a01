#pragma once

#include "battle/rules/state/CharacterState.h"
#include "engine/entity/Entity.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class World;
}

// Throws the chosen throwable of a character's rig. The item in the character's hands is put away meanwhile.
namespace battle::CharacterThrowing {

void RegisterConfigVars(core::ConfigVarManager& vars);

// Does nothing for a character without a throwable.
void Begin(engine::World& world, engine::Entity character);
// Begins the next phase of the throw when the time of the current phase is over.
void GoOn(engine::World& world, engine::Entity character);

}  // namespace battle::CharacterThrowing
