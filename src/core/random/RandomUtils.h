#pragma once

#include <cstdint>

#include "engine/base/Random.h"

namespace core {

// The random numbers of loot, rewards and all else that needn't be repeatable. Any thread.
class RandomUtils : public engine::SharedRandom {
 public:
  // A seed from the local time, never 0: an xorshift state would stay there.
  static uint32_t CalculateRandomSeedFromTicks();
  // A generator of one's own with such a seed.
  static engine::Random CreateRandom() { return engine::Random(CalculateRandomSeedFromTicks()); }
};

// Draws for simulation code, which keeps the state of its generator itself.
namespace XorshiftRandomUtils {

// The largest of several draws in [0, 1); at least one is made.
float NextFloatWithAdvantage(engine::Xorshift32& random, int rollsCount);
// The smallest.
float NextFloatWithPenalty(engine::Xorshift32& random, int rollsCount);

}  // namespace XorshiftRandomUtils

}  // namespace core
