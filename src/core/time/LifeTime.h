#pragma once

#include <cstdint>

namespace core {

// The lifetime of an object in the simulation.
struct LifeTime {
  uint32_t TickStarted = 0;
  float Duration = 0;  // seconds

  bool IsAlive(uint32_t tick, float tickInterval) const {
    return tick >= TickStarted && static_cast<float>(tick - TickStarted) * tickInterval < Duration;
  }
};

}  // namespace core
