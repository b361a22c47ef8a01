/*
 * Keeps copies of the collision world in a ring where tick T has the slot T % size, so that a
 * lookup needs no search. At limits the wanted tick to the stored range before it picks a slot.
 */
#include "engine/physics/PhysicsHistory.h"

#include <algorithm>
#include <string>

#include "engine/base/Error.h"
#include "engine/log/Log.h"

namespace engine {
namespace {

const Logger kLog = Logger::Get("PhysicsHistory");

// The signed difference keeps the order across an overflow: tick 2 is newer than 4294967295, as
// the difference wraps to 3.
bool IsNewer(uint32_t tick, uint32_t other) {
  return static_cast<int32_t>(tick - other) > 0;
}

}  // namespace

PhysicsHistory::PhysicsHistory(int size) {
  if (size < 1 || size > kMaxSize)
    throw OutOfRange("size", "Invalid size " + std::to_string(size) + ". Must be <= " + std::to_string(kMaxSize));
  _worlds.resize(static_cast<size_t>(size));
}

int PhysicsHistory::SizeFor(const LagCompensation& settings, bool isServer) {
  const int wanted = isServer ? settings.server : settings.client;
  if (wanted == 0) return isServer ? kMaxSize : 1;
  const int size = std::clamp(wanted, 1, kMaxSize);
  if (size != wanted)
    kLog.Warn("The history size must be above 0 and at most {Max}, it is clamped (Size={Size})", kMaxSize, wanted);
  return size;
}

void PhysicsHistory::Store(uint32_t tick, const CollisionWorld& present) {
  if (tick == 0 || (IsReady() && !IsNewer(tick, _lastTick))) return;
  const uint32_t size = static_cast<uint32_t>(_worlds.size());
  // Going from tick 10 to 13 fills the slots of 13, 12 and 11, which would otherwise keep older
  // worlds.
  const uint32_t missing = IsReady() ? std::min(tick - _lastTick, size) : size;
  for (uint32_t back = 0; back < missing; ++back) _worlds[(tick - back) % size] = present;
  _lastTick = tick;
}

const CollisionWorld& PhysicsHistory::At(uint32_t tick, uint32_t delay) const {
  if (!IsReady()) throw InvalidOperation("The physics history holds nothing yet; IsReady tells when it does.");
  const uint32_t size = static_cast<uint32_t>(_worlds.size());
  uint32_t wanted = tick - std::min(delay, size - 1);
  // The newest limit comes first, or the unsigned difference below would wrap. With size 4 and
  // last tick 10, tick 5 becomes 7.
  if (IsNewer(wanted, _lastTick)) wanted = _lastTick;
  if (_lastTick - wanted >= size) wanted = _lastTick - size + 1;
  return _worlds[wanted % size];
}

}  // namespace engine
