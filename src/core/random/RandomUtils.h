#pragma once

#include <cstdint>

#include "engine/base/Random.h"

namespace core {

// Random numbers for loot, rewards and others that needn't be reproducible. Usable on any thread.
class RandomUtils : public engine::SharedRandom {
 public:
  // A seed from the local time. Never 0, because an xorshift generator would then only return 0.
  static uint32_t CalculateRandomSeedFromTicks();
  // A separate random generator with such a seed.
  static engine::Random CreateRandom() { return engine::Random(CalculateRandomSeedFromTicks()); }
};

// Random numbers for the simulation, which has to store the state of its generator itself.
namespace XorshiftRandomUtils {

// The largest of `rollsCount` random numbers in [0, 1); at least one is drawn.
float NextFloatWithAdvantage(engine::Xorshift32& random, int rollsCount);
// The smallest of `rollsCount` random numbers in [0, 1).
float NextFloatWithPenalty(engine::Xorshift32& random, int rollsCount);

}  // namespace XorshiftRandomUtils

}  // namespace core
