/*
 * Gives each game mode the name by which the type system knows it.
 */
#include "battle/modes/GameMode.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void Describe(engine::TypeBuilder<GameMode>& t) {
  t.Value("None", GameMode::None);
  t.Value("Raid", GameMode::Raid);
  t.Value("Tutorial", GameMode::Tutorial);
}

}  // namespace battle
