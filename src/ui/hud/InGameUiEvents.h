#pragma once

#include <cstdint>

namespace ui {

// What the screens of a raid ask of the game.
struct InGameUiEventArgs {
  enum class EventType : int32_t { None = 0, ExitFromSession = 1, PerformAction = 2, ActionFinished = 3 };

  EventType Type = EventType::None;
  int32_t Data = 0;            // the action's index, for PerformAction
  int32_t TargetPlayerId = 0;  // the player at whom the action is aimed, for PerformAction; -1: nobody
};

}  // namespace ui
