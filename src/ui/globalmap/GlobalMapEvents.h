#pragma once

#include "core/events/GameEventArgs.h"

// Events about the global map, for the screens of the shelter.
namespace ui {

// The player has opened the global map.
class GlobalMapOpenedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(GlobalMapOpenedEventArgs)
};

// The player has closed the global map.
class GlobalMapClosedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(GlobalMapClosedEventArgs)
};

}  // namespace ui
