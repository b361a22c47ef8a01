#pragma once

#include <cstdint>

namespace engine {

// Singleton of client and server worlds: how often a server plays ticks and sends snapshots. 0 stands for the default.
struct TickRate {
  int32_t simulation = 0;        // 60 a second
  int32_t network = 0;           // 60 a second
  int32_t maxStepsPerFrame = 0;  // 4; ticks that a long frame owes beyond them are dropped

  TickRate Resolved() const {
    return {simulation > 0 ? simulation : 60, network > 0 ? network : 60, maxStepsPerFrame > 0 ? maxStepsPerFrame : 4};
  }
  // Seconds of a tick.
  double Interval() const { return 1.0 / Resolved().simulation; }
  // Snapshots leave every so many ticks.
  uint32_t TicksPerSnapshot() const {
    const TickRate rate = Resolved();
    return rate.network < rate.simulation ? static_cast<uint32_t>(rate.simulation / rate.network) : 1;
  }
};

}  // namespace engine
