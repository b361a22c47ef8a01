#pragma once

#include <vector>

#include "engine/entity/Worlds.h"

namespace app {

// Lets the worlds of the shelter stand still while a screen covers them, which saves the phone's battery. Connections
// live on. A screen that opens only for a moment changes nothing.
class ShelterWorldPause {
 public:
  explicit ShelterWorldPause(std::vector<engine::WorldRef> worlds) : _worlds(std::move(worlds)) {}

  // Call it once a frame.
  void Update(bool isCovered);
  bool IsPaused() const { return _isPaused; }

 private:
  static void SetUpdateEnabled(engine::World& world, bool enabled);

  const std::vector<engine::WorldRef> _worlds;
  bool _isPaused = false;
  int _framesToSwitch = 0;  // frames since the last switch that wanted the next one, not necessarily in a row
};

}  // namespace app
