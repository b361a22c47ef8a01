#pragma once

#include <cstdint>

namespace engine {
class World;
}

namespace net {

// The current time of a world, for its systems.
struct GameTime {
  float TickInterval = 0;  // seconds of a tick
  uint32_t Tick = 0;       // the server's tick; on clients their estimate of it. During the prediction: PredictedTick
  uint32_t PredictedTick = 0;      // the tick being predicted; outside the prediction the last predicted one
  uint32_t InterpolationTick = 0;  // the tick at which other players are shown; on servers Tick
  float TickDuration = 0;          // seconds of the current update, tick or part of a tick
  float PredictedTickDuration = 0;
  bool IsFinalPredictionTick = false;  // the last predicted tick in this update

  int32_t TickRate() const { return _tickRate; }  // ticks a second
  void SetTickRate(int32_t tickRate) {
    _tickRate = tickRate;
    TickInterval = 1.0f / static_cast<float>(tickRate);
  }

  // Seconds from the start of `tick` to the end of the current update. For a future tick, only the current update.
  float DurationSinceTick(uint32_t tick) const { return DurationSince(tick, Tick); }
  float DurationSinceInterpolationTick(uint32_t tick) const { return DurationSince(tick, InterpolationTick); }

 private:
  float DurationSince(uint32_t tick, uint32_t now) const {
    return TickDuration + TickInterval * static_cast<float>(tick < now ? now - tick : 0);
  }

  int32_t _tickRate = 0;
};

// Singleton of worlds in which a battle or the shelter runs. Add it empty when the world is prepared; the groups in
// SystemGroups.h update it.
struct GlobalGameTime {
  GameTime Time;
};

// Gives the time of a world to services that are no systems.
class GlobalGameTimeProvider {
 public:
  explicit GlobalGameTimeProvider(engine::World& world);

  // All zeros while the world has no GlobalGameTime.
  GameTime GetGameTime() const;

 private:
  engine::World& _world;
};

}  // namespace net
