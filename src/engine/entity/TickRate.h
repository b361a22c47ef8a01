#pragma once

#include <cstdint>

namespace engine {

// Singleton of client and server worlds: how often a server runs ticks and sends snapshots. 0 means the default.
struct TickRate {
  int32_t simulation = 0;        // default 60 per second
  int32_t network = 0;           // default 60 per second
  int32_t maxStepsPerFrame = 0;  // default 4; a long frame drops further ticks

  TickRate Resolved() const {
    return {simulation > 0 ? simulation : 60, network > 0 ? network : 60, maxStepsPerFrame > 0 ? maxStepsPerFrame : 4};
  }
  // The duration of a tick in seconds.
  double Interval() const { return 1.0 / Resolved().simulation; }
  // The number of ticks from one snapshot to the next.
  uint32_t TicksPerSnapshot() const {
    const TickRate rate = Resolved();
    return rate.network < rate.simulation ? static_cast<uint32_t>(rate.simulation / rate.network) : 1;
  }
};

}  // namespace engine
