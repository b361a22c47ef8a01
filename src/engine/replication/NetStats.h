#pragma once

#include <cstdint>

namespace engine {

// Measures of one link, on its connection entity while the link stands. Stamps are milliseconds of an own clock that
// wraps: compare them by subtraction.
struct NetStats {
  uint32_t now = 0;         // at the start of this update
  uint32_t lastPacket = 0;  // when the newest packet came
  float roundTrip = 0;      // milliseconds, smoothed, without the time that the server held the packet
  uint64_t bytesIn = 0;
  uint64_t bytesOut = 0;
  uint32_t packetsIn = 0;
  uint32_t packetsOut = 0;
  uint32_t packetsLost = 0;     // snapshots that never came, or too late
  uint32_t packetsDropped = 0;  // unreadable ones, and calls that break a rule
  uint32_t callBytesWaiting = 0;
};

// What the replicas of one template cost a server. World::DroppedTicks tells of the ticks that it couldn't play.
struct TemplateTraffic {
  int replicas = 0;    // now
  uint64_t bytes = 0;  // sent to all clients
};

}  // namespace engine
