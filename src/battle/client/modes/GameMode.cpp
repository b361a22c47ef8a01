/*
 * Pairs the enumerators of the two game mode enums with text names for the engine's type system;
 * an enumerator added to the header needs its own line here to be described.
 */
#include "battle/client/modes/GameMode.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void Describe(engine::TypeBuilder<GameMode>& t) {
  t.Value("None", GameMode::None);
  t.Value("Raid", GameMode::Raid);
  t.Value("Tutorial", GameMode::Tutorial);
}

void Describe(engine::TypeBuilder<GameModePhase>& t) {
  t.Value("None", GameModePhase::None);
  t.Value("WaitForPlayers", GameModePhase::WaitForPlayers);
  t.Value("Countdown", GameModePhase::Countdown);
  t.Value("MainTime", GameModePhase::MainTime);
  t.Value("ExtraTime", GameModePhase::ExtraTime);
  t.Value("Shutdown", GameModePhase::Shutdown);
}

}  // namespace battle
