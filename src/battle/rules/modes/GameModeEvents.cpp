/*
 * Describes the three game mode events to the type system as kinds of GameEventArgs, without
 * registering fields or a type id for them.
 */
#include "battle/rules/modes/GameModeEvents.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void GameModePhaseChangedEventArgs::Describe(engine::TypeBuilder<GameModePhaseChangedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void GameModeAssignedEventArgs::Describe(engine::TypeBuilder<GameModeAssignedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void LeaveSessionClickedEventArgs::Describe(engine::TypeBuilder<LeaveSessionClickedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

}  // namespace battle
