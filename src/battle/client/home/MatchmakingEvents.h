#pragma once

#include <string>

#include "core/events/GameEventArgs.h"

// Events between the screens of the shelter and its state about the search for a raid.
namespace battle {

// --- Clicks of the player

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

// --- Results of the search

class MatchmakingSuccessfulEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(MatchmakingSuccessfulEventArgs)
};

class MatchmakingFailedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(MatchmakingFailedEventArgs)
  explicit MatchmakingFailedEventArgs(bool showErrorMessage) : ShowErrorMessage(showErrorMessage) {}
  bool ShowErrorMessage;  // whether the player still has to be told
};

class MatchmakingCanceledEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(MatchmakingCanceledEventArgs)
};

// The search goes on: a raid was found already, or the service has refused to cancel.
class MatchmakingCancellationFailedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(MatchmakingCancellationFailedEventArgs)
};

}  // namespace battle
