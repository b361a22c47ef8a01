#pragma once

#include <cstdint>

#include "battle/modes/GameModeAccessPoint.h"
#include "core/events/GameEventArgs.h"
#include "meta/session/BattlePlayerStatistics.h"

// How a raid goes on, and how it ends for its players.
namespace battle {

class GameModePhaseChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(GameModePhaseChangedEventArgs)
  explicit GameModePhaseChangedEventArgs(GameModePhase phase = GameModePhase::None) : Phase(phase) {}

  GameModePhase Phase;
};

// On a character: its player has lost the match.
struct LostMatchEvent {
  meta::FinishedBattleResult BattleResult = meta::FinishedBattleResult::Died;
};

}  // namespace battle
