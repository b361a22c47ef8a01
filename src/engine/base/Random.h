#pragma once

#include <cstdint>

namespace engine {

// The generator of the simulation: plain data that lies in components and is sent and restored with them, so that both
// sides draw the same numbers. Every draw reads the state, then steps. State 0 stays 0 for ever: whoever seeds guards
// against it.
struct Xorshift32 {
  uint32_t state = 0;

  static constexpr Xorshift32 FromState(uint32_t state) { return {state}; }
  static constexpr Xorshift32 FromSeed(uint32_t seed) {
    Xorshift32 random{seed};
    random.Take();
    return random;
  }

  constexpr uint32_t NextUInt() { return Take() - 1; }
  // In [0, 1), in steps of 2^-23.
  constexpr float NextFloat() { return static_cast<float>(Take() >> 9) / 8388608; }
  // In [0, count).
  constexpr uint32_t NextIndex(uint32_t count) {
    return static_cast<uint32_t>((static_cast<uint64_t>(Take()) * count) >> 32);
  }

  friend constexpr bool operator==(const Xorshift32&, const Xorshift32&) = default;

 private:
  constexpr uint32_t Take() {
    const uint32_t drawn = state;
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return drawn;
  }
};

// A generator for everything that needn't agree between machines. Equal seeds give equal numbers.
class Random {
 public:
  explicit Random(uint64_t seed) : _state(seed) {}

  int32_t Next();  // in [0, 2147483647)
  // In [0, max); 0 for 0. Throws below.
  int32_t Next(int32_t max);
  // In [min, max); min when both are equal. Throws when max is below.
  int32_t Next(int32_t min, int32_t max);
  double NextDouble();  // in [0, 1)

 private:
  friend class PresentationRandom;
  uint64_t NextBits();

  uint64_t _state;
};

// The one Random that all threads share, for loot, rewards and the like. Starts from the system's entropy.
class SharedRandom {
 public:
  static int32_t Next();
  static int32_t Next(int32_t max);
  static int32_t Next(int32_t min, int32_t max);
  static double NextDouble();
  static void Seed(uint64_t seed);
};

// For sounds, effects and other things that are only seen and heard. Main thread.
class PresentationRandom {
 public:
  static int32_t Int(int32_t min, int32_t max);  // in [min, max); min when there is nothing between
  static float Float(float min, float max);      // in [min, max]: both ends are possible
  static void Seed(uint64_t seed);
};

}  // namespace engine
