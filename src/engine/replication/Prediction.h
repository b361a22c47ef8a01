#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "engine/base/FunctionRef.h"
#include "engine/entity/Query.h"
#include "engine/replication/EntityRows.h"

namespace engine {

class ClientClock;
class ReplicaCopies;
class Replicas;
class World;

// A run of the prediction group.
struct PlayedTick {
  uint32_t tick = 0;
  float part = 1;  // the elapsed part of the tick
};

// Predicts a client's own future. In each update every predicted copy returns to its newest certain state: a new row of
// the server, or else the copy's own last whole tick. From there the prediction group runs tick by tick up to the
// current time, the last one only in part. Only replicated fields are reset; other fields, and entities made or
// destroyed meanwhile, aren't changed.
class Prediction {
 public:
  Prediction(World& world, Replicas& replicas, ReplicaCopies& copies);

  // `play` runs the prediction group once; the world's time is that of the tick.
  void Run(const ClientClock& clock, float interval, FunctionRef<void()> play);

  // Only valid while the prediction group runs.
  uint32_t Tick() const { return _tick; }
  bool IsFinalTick() const { return _isFinal; }

  // The ticks of the last update, the oldest first.
  const std::vector<PlayedTick>& PlayedTicks() const { return _ticks; }
  // The number of the server's rows that differ from the prediction, since the last call.
  uint32_t TakeErrors() { return std::exchange(_errors, 0); }

 private:
  struct State;

  uint32_t GoBack(Entity entity, uint32_t spawnTick);
  void TakeUp(Entity entity, uint32_t tick);
  void TakeUpSpawns(uint32_t tick);
  void Keep(uint32_t tick);
  void Expect(uint32_t tick);

  World& _world;
  Replicas& _replicas;
  ReplicaCopies& _copies;
  EntityQuery _predicted;
  EntityQuery _spawned;  // not processed yet
  std::vector<Entity> _played;
  uint32_t _tick = 0;
  bool _isFinal = false;
  std::vector<PlayedTick> _ticks;
  uint32_t _errors = 0;
};

}  // namespace engine
