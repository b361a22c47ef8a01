#pragma once

#include <string>

#include "core/events/GameEventArgs.h"

// What the screens of the shelter and its state tell each other on the way to a raid.
namespace battle {

// --- The player wants

class ToBattleButtonClickedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ToBattleButtonClickedEventArgs)
  explicit ToBattleButtonClickedEventArgs(std::string mapName) : MapName(std::move(mapName)) {}
  std::string MapName;
};

class CancelToBattleButtonClickedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(CancelToBattleButtonClickedEventArgs)
};

// --- The search

class MatchmakingSuccessfulEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(MatchmakingSuccessfulEventArgs)
};

class MatchmakingFailedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(MatchmakingFailedEventArgs)
  explicit MatchmakingFailedEventArgs(bool showErrorMessage) : ShowErrorMessage(showErrorMessage) {}
  bool ShowErrorMessage;  // the player hasn't been told yet
};

class MatchmakingCanceledEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(MatchmakingCanceledEventArgs)
};

// It goes on: a raid has been found, or the service won't let go.
class MatchmakingCancellationFailedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(MatchmakingCancellationFailedEventArgs)
};

}  // namespace battle
