#pragma once

#include <cstdint>

#include "engine/entity/TickRate.h"

namespace engine {

// Singleton of client worlds with other settings than these defaults.
struct ClientTickRate {
  float commandSlack = 2;        // how many ticks a command should reach the server too early
  float maxPredictAhead = 0.4f;  // the maximum time after the newest snapshot, in seconds
};

// A client's estimate of the server's time. The client predicts the future, so that its commands arrive in time, and
// shows other players in the past, so that there are usually two snapshots to interpolate. Both times run with real
// time, with small corrections in each update, and never run backwards; only differences above 8 ticks are jumped.
class ClientClock {
 public:
  void OnSnapshot(uint32_t tick, double now);
  // The time from sending a packet to the arrival of its echo, without the server's delay, in seconds.
  void OnRoundTrip(double seconds);
  // Call it once in each update of the world. `now` is real time in seconds.
  void Advance(double now, const TickRate& rate, const ClientTickRate& settings);

  // False before the first snapshot and the first round trip: then all ticks are 0 and nothing is predicted.
  bool IsRunning() const { return _played > 0; }

  // The tick that is being predicted, and the elapsed part of it, above 0 and up to 1.
  uint32_t PlayedTick() const;
  float PlayedPart() const;
  // The time at which interpolated copies are shown: a tick and the fraction after it.
  uint32_t InterpolationTick() const { return static_cast<uint32_t>(static_cast<int64_t>(_shown)); }
  float InterpolationFraction() const {
    return static_cast<float>(_shown - static_cast<double>(static_cast<int64_t>(_shown)));
  }

  double RoundTrip() const { return _roundTrip; }  // in seconds, smoothed

 private:
  int64_t _snapshot = 0;  // continues after the 32-bit tick number has overflowed, like the times in ticks below
  double _arrival = 0;
  double _now = 0;
  bool _measured = false;
  double _roundTrip = 0;
  double _deviation = 0;
  double _played = 0;
  double _shown = 0;
};

}  // namespace engine
