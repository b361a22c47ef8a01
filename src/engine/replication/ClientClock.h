#pragma once

#include <cstdint>

#include "engine/entity/TickRate.h"

namespace engine {

// Singleton of client worlds that want other settings than these.
struct ClientTickRate {
  float commandSlack = 2;        // ticks by which a command should reach the server too early
  float maxPredictAhead = 0.4f;  // seconds after the newest snapshot
};

// A client's estimate of where the server is. It plays ahead, so that its commands arrive in time, and shows others in
// the past, so that there are mostly two snapshots to show a moment between. Both times go with real time and correct
// themselves a little at each update without ever running backwards; only gaps above 8 ticks are jumped.
class ClientClock {
 public:
  void OnSnapshot(uint32_t tick, double now);
  // From sending a packet to the arrival of its echo, less the time that the server held it; seconds.
  void OnRoundTrip(double seconds);
  // Once in each update of the world. `now` is real time in seconds.
  void Advance(double now, const TickRate& rate, const ClientTickRate& settings);

  // False before the first snapshot and round trip: then all ticks are 0 and nothing is predicted.
  bool IsRunning() const { return _played > 0; }
  uint32_t NewestSnapshot() const { return static_cast<uint32_t>(_snapshot); }

  // The tick being played and the part of it that has passed, above 0 up to 1.
  uint32_t PlayedTick() const;
  float PlayedPart() const;
  // The moment at which interpolated copies are shown: a tick and the fraction after it.
  uint32_t InterpolationTick() const { return static_cast<uint32_t>(static_cast<int64_t>(_shown)); }
  float InterpolationFraction() const {
    return static_cast<float>(_shown - static_cast<double>(static_cast<int64_t>(_shown)));
  }

  double RoundTrip() const { return _roundTrip; }  // seconds, smoothed

 private:
  int64_t _snapshot = 0;  // counts on where 32 bits wrap, as do the times in ticks below
  double _arrival = 0;
  double _now = 0;
  bool _measured = false;
  double _roundTrip = 0;
  double _deviation = 0;
  double _played = 0;
  double _shown = 0;
};

}  // namespace engine
