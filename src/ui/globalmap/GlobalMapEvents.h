#pragma once

#include "core/events/GameEventArgs.h"

// What the screens of the shelter tell each other about the global map.
namespace ui {

// The player wants to see it.
class GlobalMapOpenedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(GlobalMapOpenedEventArgs)
};

// The player has seen enough of it.
class GlobalMapClosedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(GlobalMapClosedEventArgs)
};

}  // namespace ui
