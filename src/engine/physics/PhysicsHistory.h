#pragma once

#include <cstdint>
#include <vector>

#include "engine/physics/CollisionWorld.h"

namespace engine {

// Singleton: while a world has it, the world keeps its past, in ticks. 0 means 32 on a server, 1 on a client.
struct LagCompensation {
  int32_t server = 0;
  int32_t client = 0;
};

// The collision worlds of the newest ticks, so that a shot can be judged by what the shooter saw. Tick T holds the
// bodies as they stood when T began; static ones are shared with the present. Ticks may wrap around.
class PhysicsHistory {
 public:
  static constexpr int kMaxSize = 32;

  // Throws beyond 1 to 32.
  explicit PhysicsHistory(int size);
  // What the settings mean for a server or client; values beyond 1 to 32 are brought back, with a warning.
  static int SizeFor(const LagCompensation& settings, bool isServer);

  // Once a tick, before anything moves. Tick 0 and those not newer than the last one change nothing; ticks that were
  // left out get the present world, too.
  void Store(uint32_t tick, const CollisionWorld& present);

  bool IsReady() const { return _lastTick != 0; }
  int Size() const { return static_cast<int>(_worlds.size()); }
  uint32_t LastTick() const { return _lastTick; }

  // The world `delay` ticks before a tick, as far back as the history reaches and never after the newest one. Throws
  // while nothing is stored.
  const CollisionWorld& At(uint32_t tick, uint32_t delay = 0) const;

 private:
  std::vector<CollisionWorld> _worlds;
  uint32_t _lastTick = 0;
};

}  // namespace engine
