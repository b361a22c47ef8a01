/*
 * Derives a nonzero seed from the clock and draws the best or worst of several random numbers.
 */
#include "core/random/RandomUtils.h"

#include <algorithm>

#include "engine/base/Clock.h"

namespace core {

uint32_t RandomUtils::CalculateRandomSeedFromTicks() {
  return std::max(static_cast<uint32_t>(engine::LocalNow().ticks % UINT32_MAX), 1u);
}

namespace XorshiftRandomUtils {

// Advances the generator once per roll, so a changed count shifts later numbers. With two rolls, a
// result below 0.5 has a chance of 0.25.
float NextFloatWithAdvantage(engine::Xorshift32& random, int rollsCount) {
  float best = random.NextFloat();
  for (int i = 1; i < rollsCount; ++i) best = std::max(best, random.NextFloat());
  return best;
}

float NextFloatWithPenalty(engine::Xorshift32& random, int rollsCount) {
  float worst = random.NextFloat();
  for (int i = 1; i < rollsCount; ++i) worst = std::min(worst, random.NextFloat());
  return worst;
}

}  // namespace XorshiftRandomUtils

}  // namespace core
