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

// One run of the prediction group.
struct PlayedTick {
  uint32_t tick = 0;
  float part = 1;  // how much of the tick had passed
};

// Plays a client's own future. In each update every predicted copy goes back to the newest state that is sure: the
// server's row, where a new one came, else its own of the last whole tick. From there the prediction group runs tick by
// tick up to the present, of which only a part has passed. Going back touches replicated fields alone; all others, and
// entities made or destroyed meanwhile, stay as they are.
class Prediction {
 public:
  Prediction(World& world, Replicas& replicas, ReplicaCopies& copies);

  // `play` runs the prediction group once; the world's time is that of the tick.
  void Run(const ClientClock& clock, float interval, FunctionRef<void()> play);

  // While the group runs.
  uint32_t Tick() const { return _tick; }
  bool IsFinalTick() const { return _isFinal; }

  // In the last update, oldest first.
  const std::vector<PlayedTick>& PlayedTicks() const { return _ticks; }
  // Rows of the server that differ from what was played for their tick, since the last call.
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
  EntityQuery _spawned;  // not taken up yet
  std::vector<Entity> _played;
  uint32_t _tick = 0;
  bool _isFinal = false;
  std::vector<PlayedTick> _ticks;
  uint32_t _errors = 0;
};

}  // namespace engine
