#pragma once

#include <cstdint>

namespace engine {

// The random generator of the simulation: plain data in components, which is sent and restored with them, so that
// client and server get the same numbers. Every function returns a number from the state, then advances the state. A
// state of 0 stays 0 forever: never use it as a seed.
struct Xorshift32 {
  uint32_t state = 0;

  static constexpr Xorshift32 FromState(uint32_t state) { return {state}; }
  static constexpr Xorshift32 FromSeed(uint32_t seed) {
    Xorshift32 random{seed};
    random.Take();
    return random;
  }

  constexpr uint32_t NextUInt() { return Take() - 1; }
  // Returns a number in [0, 1), in steps of 2^-23.
  constexpr float NextFloat() { return static_cast<float>(Take() >> 9) / 8388608; }
  // Returns a number in [0, count).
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

// A random generator for everything that may differ between machines. Equal seeds give equal numbers.
class Random {
 public:
  explicit Random(uint64_t seed) : _state(seed) {}

  int32_t Next();  // in [0, 2147483647)
  // Returns a number in [0, max); 0 if `max` is 0. Throws for a negative `max`.
  int32_t Next(int32_t max);
  // Returns a number in [min, max); `min` if both are equal. Throws if `max` is less than `min`.
  int32_t Next(int32_t min, int32_t max);
  double NextDouble();  // in [0, 1)

 private:
  friend class PresentationRandom;
  uint64_t NextBits();

  uint64_t _state;
};

// The random generator that all threads share, for loot, rewards and the like. Its seed is the system's entropy.
class SharedRandom {
 public:
  static int32_t Next();
  static int32_t Next(int32_t max);
  static int32_t Next(int32_t min, int32_t max);
  static double NextDouble();
  static void Seed(uint64_t seed);
};

// A random generator for sounds, effects and other output without influence on the game. Main thread only.
class PresentationRandom {
 public:
  static int32_t Int(int32_t min, int32_t max);  // in [min, max); min for an empty range
  static float Float(float min, float max);      // in [min, max], including both ends
  static void Seed(uint64_t seed);
};

}  // namespace engine
