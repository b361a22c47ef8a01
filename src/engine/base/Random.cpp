/*
 * Draws random numbers that may differ between machines. Random steps a 64-bit state and derives
 * every number from NextBits. SharedRandom and PresentationRandom each keep their own instance,
 * seeded from the system on first use; the first locks a mutex for each call, the second has no
 * lock. Their Seed functions replace the whole generator.
 */
#include "engine/base/Random.h"

#include <limits>
#include <mutex>

#include "engine/base/Error.h"
#include "engine/base/Guid.h"

namespace engine {

namespace {

uint64_t SystemSeed() {
  const auto words = Guid::New().Words();
  return (uint64_t{words[0]} << 32 | words[3]);  // the two words without fixed bits
}

struct Shared {
  std::mutex mutex;
  Random random{SystemSeed()};
};

Shared& GetShared() {
  static Shared& shared = *new Shared();  // other threads may still draw while the process ends
  return shared;
}

Random& Presentation() {
  static Random random{SystemSeed()};
  return random;
}

}  // namespace

// Steps a counter and stirs its bits: every state is a good one, 0 included.
uint64_t Random::NextBits() {
  uint64_t x = _state += 0x9E3779B97F4A7C15;
  x = (x ^ (x >> 30)) * 0xBF58476D1CE4E5B9;
  x = (x ^ (x >> 27)) * 0x94D049BB133111EB;
  return x ^ (x >> 31);
}

int32_t Random::Next() {
  return Next(0, std::numeric_limits<int32_t>::max());
}

int32_t Random::Next(int32_t max) {
  if (max < 0) throw OutOfRange("max");
  return Next(0, max);
}

int32_t Random::Next(int32_t min, int32_t max) {
  if (max < min) throw OutOfRange("max");
  // Widened before subtracting, because the full int32_t range spans 4294967295, too much for
  // int32_t.
  const auto count = static_cast<uint64_t>(int64_t{max} - min);
  // Scales 32 random bits by a multiplication: with a count of 6, the bits 0x80000000 give 3. A
  // count of 0 gives min.
  return static_cast<int32_t>(min + static_cast<int64_t>(((NextBits() >> 32) * count) >> 32));
}

double Random::NextDouble() {
  // 53 bits fit a double exactly, so the largest result is 1 - 2^-53 and never rounds up to 1.
  return static_cast<double>(NextBits() >> 11) * 0x1p-53;
}

int32_t SharedRandom::Next() {
  std::lock_guard lock(GetShared().mutex);
  return GetShared().random.Next();
}
int32_t SharedRandom::Next(int32_t max) {
  std::lock_guard lock(GetShared().mutex);
  return GetShared().random.Next(max);
}
int32_t SharedRandom::Next(int32_t min, int32_t max) {
  std::lock_guard lock(GetShared().mutex);
  return GetShared().random.Next(min, max);
}
double SharedRandom::NextDouble() {
  std::lock_guard lock(GetShared().mutex);
  return GetShared().random.NextDouble();
}
void SharedRandom::Seed(uint64_t seed) {
  std::lock_guard lock(GetShared().mutex);
  GetShared().random = Random(seed);
}

int32_t PresentationRandom::Int(int32_t min, int32_t max) {
  // Handles a reversed range here, because Random::Next would throw; an empty range draws nothing.
  return max <= min ? min : Presentation().Next(min, max);
}

float PresentationRandom::Float(float min, float max) {
  constexpr uint64_t kLast = (1 << 24) - 1;
  // Dividing 24 bits by their largest value, not by 2^24, lets the part reach exactly 1.
  const float part = static_cast<float>(Presentation().NextBits() >> 40) / kLast;
  return min * (1 - part) + max * part;
}

void PresentationRandom::Seed(uint64_t seed) {
  Presentation() = Random(seed);
}

}  // namespace engine
