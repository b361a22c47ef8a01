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

// On the server: a player has been told all that he needs to play.
class StartedSessionEventArgs final : public core::GameEventArgs, public core::IPlayerIdProvider {
 public:
  ENGINE_TYPE(StartedSessionEventArgs)
  explicit StartedSessionEventArgs(int32_t playerId = 0, int32_t mapId = 0) : PlayerId(playerId), MapId(mapId) {}

  int32_t PlayerId;
  int32_t MapId;

  int32_t GetPlayerId() const override { return PlayerId; }
};

// On a character: its player has lost the match.
struct LostMatchEvent {
  meta::FinishedBattleResult BattleResult = meta::FinishedBattleResult::Died;
};

}  // namespace battle
