#pragma once

#include <cstdint>
#include <memory>

#include "battle/client/modes/GameMode.h"
#include "core/events/GameEventArgs.h"
#include "meta/session/BattlePlayerStatistics.h"

// How a raid goes on, and how it ends for its players.
namespace battle {

class IClientGameMode;

class GameModePhaseChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(GameModePhaseChangedEventArgs)
  explicit GameModePhaseChangedEventArgs(GameModePhase phase = GameModePhase::None) : Phase(phase) {}

  GameModePhase Phase;
};

// On a client: its session is played in that mode.
class GameModeAssignedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(GameModeAssignedEventArgs)
  explicit GameModeAssignedEventArgs(std::shared_ptr<IClientGameMode> gameMode = nullptr)
      : GameMode(std::move(gameMode)) {}

  std::shared_ptr<IClientGameMode> GameMode;
};

// On a client: the player wants to go home, whatever becomes of the character.
class LeaveSessionClickedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(LeaveSessionClickedEventArgs)
};

// On a character: its player has lost the match.
struct LostMatchEvent {
  meta::FinishedBattleResult BattleResult = meta::FinishedBattleResult::Died;
};

}  // namespace battle
