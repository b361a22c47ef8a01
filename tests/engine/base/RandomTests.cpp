/*
 * Checks the random generators: fixed numbers for Xorshift32, bounds for Random, and equal results
 * for equal seeds in the shared ones.
 */
#include <gtest/gtest.h>

#include "engine/base/Error.h"
#include "engine/base/Random.h"

namespace engine {

TEST(Xorshift32, DrawsTheAgreedNumbers) {
  EXPECT_EQ(Xorshift32::FromSeed(1).NextFloat(), 528.0f / 8388608);
  EXPECT_EQ(Xorshift32::FromSeed(1).NextUInt(), 270368u);
  EXPECT_EQ(Xorshift32::FromSeed(12345).NextIndex(100), 77u);
  // A xorshift generator can't leave the state 0, so this seed must keep giving index 0.
  Xorshift32 zero = Xorshift32::FromSeed(0);
  for (int i = 0; i < 3; ++i) EXPECT_EQ(zero.NextIndex(100), 0u);
}

TEST(Random, KeepsItsBounds) {
  Random random(0);
  bool hasFirst = false, hasLast = false;
  for (int i = 0; i < 1000; ++i) {
    const int32_t drawn = random.Next(-3, 4);
    ASSERT_TRUE(drawn >= -3 && drawn < 4);
    hasFirst |= drawn == -3;
    hasLast |= drawn == 3;
    // This range is 4294967295 wide, more than an int32_t can hold.
    ASSERT_GE(random.Next(INT32_MIN, INT32_MAX), INT32_MIN);
    ASSERT_GE(random.Next(), 0);
    ASSERT_LT(random.NextDouble(), 1);
  }
  EXPECT_TRUE(hasFirst && hasLast);
  // An empty range gives its lower bound, while a reversed one throws.
  EXPECT_EQ(random.Next(0), 0);
  EXPECT_EQ(random.Next(5, 5), 5);
  EXPECT_THROW(random.Next(5, 4), Error);
  EXPECT_THROW(random.Next(-1), Error);
}

TEST(Random, EqualSeedsGiveEqualNumbers) {
  SharedRandom::Seed(7);
  EXPECT_EQ(SharedRandom::Next(1000000), Random(7).Next(1000000));
  PresentationRandom::Seed(7);
  const float first = PresentationRandom::Float(2, 3);
  // Seeding again must restart the sequence, not continue it.
  PresentationRandom::Seed(7);
  EXPECT_EQ(PresentationRandom::Float(2, 3), first);
  EXPECT_EQ(PresentationRandom::Float(0.1f, 0.1f), 0.1f);
}

}  // namespace engine
