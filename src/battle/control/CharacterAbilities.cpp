/*
 * Gives the type system a name for each ability bit and for the empty set, so a new ability needs
 * a line here as well as its own bit.
 */
#include "battle/control/CharacterAbilities.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void Describe(engine::TypeBuilder<CharacterAbilities>& t) {
  t.Value("None", CharacterAbilities::None);
  t.Value("Walk", CharacterAbilities::Walk);
  t.Value("Run", CharacterAbilities::Run);
  t.Value("Sprint", CharacterAbilities::Sprint);
  t.Value("Jump", CharacterAbilities::Jump);
  t.Value("Crouch", CharacterAbilities::Crouch);
  t.Value("Stand", CharacterAbilities::Stand);
  t.Value("AimDownSight", CharacterAbilities::AimDownSight);
  t.Value("Attack", CharacterAbilities::Attack);
}

}  // namespace battle
