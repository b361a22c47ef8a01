/*
 * Checks the values of curves and of damping at their edges, and that curves give the same bits on
 * each machine. Exact comparisons are intended for curves; damping is allowed a small error.
 */
#include <bit>

#include <gtest/gtest.h>

#include "engine/anim/Curve.h"

namespace engine {

TEST(Curve, IsCubicBetweenKeysAndStillOutside) {
  const Curve line = Curve::Linear(1, 10, 3, 20);
  // The last number of a key is its outgoing slope: halfway through, a slope of 4 alone gives
  // 0.125 * 4 = 0.5.
  const Curve bow({{1, 0, 0, 0}, {0, 0, 0, 4}});  // keys may come in any order
  struct Case {
    // Curves made inside the braces below live as long as the array, because aggregate
    // initialization binds them directly to this reference. A constructor would end that.
    const Curve& curve;
    float time, value;
  };
  const Case cases[] = {
      {line, 0, 10},
      {line, 1, 10},
      {line, 1.5f, 12.5f},
      {line, 3, 20},
      {line, 9, 20},
      {bow, 0.5f, 0.5f},
      {bow, 0, 0},
      {bow, 1, 0},
      {Curve::Constant(7), -3, 7},
      {Curve::Constant(7), 3, 7},
      {Curve(), 1, 0},
      {Curve::Linear(1, 1, 1, 1), 5, 1},
  };
  for (const Case& each : cases) EXPECT_EQ(each.curve.Evaluate(each.time), each.value) << each.time;
}

// All machines must compute this hash: predicted play depends on equal curves.
TEST(Curve, HasTheSameBitsEverywhere) {
  const Curve curve({{0, 0.1f, 0, 1.7f}, {0.7f, 0.9f, -0.3f, 0.4f}, {1.9f, -2.3f, 0.01f, 0}});
  uint32_t hash = 0;
  // Hashes the raw bits, so even a difference in the last bit changes the sum. The samples run to
  // about 2.1, past the last key at 1.9.
  for (int i = 0; i < 1000; ++i)
    hash = hash * 31 + std::bit_cast<uint32_t>(curve.Evaluate(static_cast<float>(i) * 0.0021f));
  EXPECT_EQ(hash, 2539883232u);
}

TEST(Damp, IsExactForAnyStep) {
  float velocity = 0, inSteps = 10;
  for (int i = 0; i < 100; ++i) inSteps = Damp(inSteps, 0, velocity, 0.5f, 0.01f);
  float once = 0;
  EXPECT_NEAR(Damp(10, 0, once, 0.5f, 1), inSteps, 1e-4f);
  EXPECT_NEAR(once, velocity, 1e-4f);
  // The closed form of critical damping, with a rate of 2 / 0.5 = 4 over 1 s.
  EXPECT_NEAR(inSteps, 10 * (1 + 4) * std::exp(-4.0f), 1e-4f);

  EXPECT_EQ(Damp(10, 3, once, 0.5f, 1000), 3);
  // A smoothing time of 0 jumps to the goal instead of dividing by zero.
  EXPECT_EQ(Damp(10, 3, once, 0, 0.01f), 3);
}

}  // namespace engine
