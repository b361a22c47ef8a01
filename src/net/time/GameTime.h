#pragma once

#include <cstdint>

namespace engine {
class World;
}

namespace net {

// Where a world is in time, as its systems see it.
struct GameTime {
  float TickInterval = 0;      // seconds of a tick
  uint32_t Tick = 0;           // that of the server; on clients what they take it for. In the prediction: PredictedTick
  uint32_t PredictedTick = 0;  // the one being played, outside the prediction the last one that was
  uint32_t InterpolationTick = 0;  // at which others are shown; on servers Tick
  float TickDuration = 0;          // seconds of the update, tick or part of a tick that runs
  float PredictedTickDuration = 0;
  bool IsFinalPredictionTick = false;  // the last one in this update

  int32_t TickRate() const { return _tickRate; }  // ticks a second
  void SetTickRate(int32_t tickRate) {
    _tickRate = tickRate;
    TickInterval = 1.0f / static_cast<float>(tickRate);
  }

  // Seconds from the start of that tick to the end of what runs now; for a later one than now, only what runs now.
  float DurationSinceTick(uint32_t tick) const { return DurationSince(tick, Tick); }
  float DurationSinceInterpolationTick(uint32_t tick) const { return DurationSince(tick, InterpolationTick); }

 private:
  float DurationSince(uint32_t tick, uint32_t now) const {
    return TickDuration + TickInterval * static_cast<float>(tick < now ? now - tick : 0);
  }

  int32_t _tickRate = 0;
};

// Singleton of the worlds in which a battle or the shelter runs. Whoever prepares such a world adds it empty; the
// groups of SystemGroups.h keep it up to date.
struct GlobalGameTime {
  GameTime Time;
};

// For services that are no systems.
class GlobalGameTimeProvider {
 public:
  explicit GlobalGameTimeProvider(engine::World& world);

  // Zeros while the world has none.
  GameTime GetGameTime() const;

 private:
  engine::World& _world;
};

}  // namespace net
