#pragma once

#include <cstdint>

namespace engine {

// Statistics of one link, on its connection entity while the link exists. Times are in milliseconds of a separate clock
// that may overflow: compare them by subtraction.
struct NetStats {
  uint32_t now = 0;         // at the start of this update
  uint32_t lastPacket = 0;  // the arrival of the newest packet
  float roundTrip = 0;      // milliseconds, smoothed, without the server's delay
  uint64_t bytesIn = 0;
  uint64_t bytesOut = 0;
  uint32_t packetsIn = 0;
  uint32_t packetsOut = 0;
  uint32_t packetsLost = 0;     // snapshots that didn't arrive, or too late
  uint32_t packetsDropped = 0;  // unreadable packets, and invalid calls
  uint32_t callBytesWaiting = 0;
};

// The traffic of a server for the replicas of one template. World::DroppedTicks has the number of skipped ticks.
struct TemplateTraffic {
  int replicas = 0;    // current number
  uint64_t bytes = 0;  // sent to all clients
};

}  // namespace engine
