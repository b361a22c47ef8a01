#pragma once

#include <cstdint>
#include <memory>

#include "battle/client/modes/GameMode.h"
#include "core/events/GameEventArgs.h"
#include "meta/session/BattlePlayerStatistics.h"

// Events about the progress of a raid, and about its end for players.
namespace battle {

class IClientGameMode;

class GameModePhaseChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(GameModePhaseChangedEventArgs)
  explicit GameModePhaseChangedEventArgs(GameModePhase phase = GameModePhase::None) : Phase(phase) {}

  GameModePhase Phase;
};

// Raised on a client when the game mode of its session is known.
class GameModeAssignedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(GameModeAssignedEventArgs)
  explicit GameModeAssignedEventArgs(std::shared_ptr<IClientGameMode> gameMode = nullptr)
      : GameMode(std::move(gameMode)) {}

  std::shared_ptr<IClientGameMode> GameMode;
};

// Raised on a client: the player wants to leave the session, even if that costs the character.
class LeaveSessionClickedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(LeaveSessionClickedEventArgs)
};

// On a character: its player has lost the match.
struct LostMatchEvent {
  meta::FinishedBattleResult BattleResult = meta::FinishedBattleResult::Died;
};

}  // namespace battle
