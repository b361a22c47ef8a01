#pragma once

#include <cstdint>
#include <vector>

#include "engine/physics/CollisionWorld.h"

namespace engine {

// Singleton: makes a world store its past; the values are numbers of ticks. 0 means 64 on a server, 1 on a client.
struct LagCompensation {
  int32_t server = 0;
  int32_t client = 0;
};

// The collision worlds of the last ticks, so that a server can check a shot against the world that the shooter saw.
// Tick T has the bodies at its start; static ones are shared with the current world. Tick numbers may overflow.
class PhysicsHistory {
 public:
  static constexpr int kMaxSize = 64;

  // Throws for a size outside of 1 to 64.
  explicit PhysicsHistory(int size);
  // The history size for a server or a client; values outside of 1 to 64 are limited, with a warning.
  static int SizeFor(const LagCompensation& settings, bool isServer);

  // Call it once a tick, before anything moves. Ignores tick 0 and ticks that aren't newer than the last one; for
  // skipped ticks, stores the current world, too.
  void Store(uint32_t tick, const CollisionWorld& present);

  bool IsReady() const { return _lastTick != 0; }
  int Size() const { return static_cast<int>(_worlds.size()); }
  uint32_t LastTick() const { return _lastTick; }

  // The world `delay` ticks before `tick`, limited to the oldest and the newest stored tick. Throws when the history is
  // empty.
  const CollisionWorld& At(uint32_t tick, uint32_t delay = 0) const;

 private:
  std::vector<CollisionWorld> _worlds;
  uint32_t _lastTick = 0;
};

}  // namespace engine
