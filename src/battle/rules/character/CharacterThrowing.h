#pragma once

#include "battle/rules/character/CharacterState.h"
#include "engine/entity/Entity.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class World;
}

// A character throws what is chosen of its rig. What it holds is put away meanwhile.
namespace battle::CharacterThrowing {

void RegisterConfigVars(core::ConfigVarManager& vars);

constexpr bool IsThrowing(CharacterBase::Action action) {
  return action == CharacterBase::Action::ThrowTake || action == CharacterBase::Action::ThrowAttack ||
         action == CharacterBase::Action::ThrowEndAttack;
}

// Nothing without a throwable.
void Begin(engine::World& world, engine::Entity character);
// What comes next when the time of a phase is up.
void GoOn(engine::World& world, engine::Entity character);

}  // namespace battle::CharacterThrowing
