/*
 * Checks the random helpers with fixed seeds or fixed draws, so that results can be compared
 * exactly. Where the outcome is left to chance, a loop draws often enough to see each possible
 * value.
 */
#include <gtest/gtest.h>

#include "core/random/HistogramCounter.h"
#include "core/random/RandomUtils.h"
#include "core/random/Selectors.h"
#include "engine/base/Error.h"
#include "engine/testing/ManualClock.h"

namespace core {

TEST(RandomUtils, SeedsAreNeverZero) {
  // The cast makes the product 64 bits wide; at about 6.2e17 it would wrap in 32 bits.
  engine::ManualClock clock(engine::UtcTime::FromTicks(int64_t{UINT32_MAX} * 145'000'000));
  EXPECT_EQ(RandomUtils::CalculateRandomSeedFromTicks(), 1u);
}

TEST(XorshiftRandomUtils, DrawsAsOftenAsAsked) {
  for (int rolls : {0, 1, 3}) {
    // Three copies of one state: plain makes the draws to compare with, and equal states at the
    // end prove that no draw was left out or added. Zero rolls still count as one.
    auto best = engine::Xorshift32::FromSeed(7), worst = best, plain = best;
    std::vector<float> draws;
    for (int i = 0; i < std::max(rolls, 1); ++i) draws.push_back(plain.NextFloat());
    EXPECT_EQ(XorshiftRandomUtils::NextFloatWithAdvantage(best, rolls), *std::ranges::max_element(draws));
    EXPECT_EQ(XorshiftRandomUtils::NextFloatWithPenalty(worst, rolls), *std::ranges::min_element(draws));
    EXPECT_EQ(best, plain);
    EXPECT_EQ(worst, plain);
  }
}

TEST(IndexByWeightSelector, DividesTheRangeByWeight) {
  struct Case {
    std::vector<float> weights;
    float draw;
    int32_t index;
  };
  // Weights 1 and 3 split the range at 0.25, which still belongs to the first. A draw slightly
  // above 1 falls to the last index. With no weight at all the result is -1, except that a single
  // entry is chosen whatever its weight.
  for (const Case& c : {Case{{1, 3}, 0.25f, 0}, Case{{1, 3}, 0.26f, 1}, Case{{0, 1}, 0, 0}, Case{{1, 1}, 1.0000001f, 1},
                        Case{{0, 0}, 0.5f, -1}, Case{{0}, 0.5f, 0}, Case{{}, 0.5f, -1}}) {
    IndexByWeightSelector selector;
    selector.AddRange(c.weights);
    EXPECT_EQ(selector.GetIndex(c.draw), c.index) << c.weights.size() << " weights, draw " << c.draw;
  }
  EXPECT_THROW(IndexByWeightSelector().Add(-1), engine::Error);
}

TEST(KeyByRatingSelector, PicksAmongTheBest) {
  RandomUtils::Seed(1);
  // The cup holds two keys but three share the best rating, so chance decides which get in.
  KeyByRatingSelector<std::string> selector(2);
  std::set<std::string> seen, cups;
  for (int i = 0; i < 60; ++i) {
    seen.insert(selector.Select({{"low", 1}, {"a", 5}, {"b", 5}, {"c", 5}}));
    for (const std::string& key : selector.CurrentCup()) cups.insert(key);
  }
  EXPECT_EQ(seen, (std::set<std::string>{"a", "b", "c"}));
  EXPECT_EQ(cups, seen);
  EXPECT_EQ(selector.CurrentCup().size(), 2u);
}

TEST(UniqueValuesAssigner, NeverKeepsAValue) {
  using Assigner = UniqueValuesAssigner<int>;
  std::vector<int> result = {9};
  // Lists of different length are refused and the result is left alone.
  EXPECT_FALSE(Assigner::Execute(std::vector{1}, std::vector{1, 2}, result));
  EXPECT_EQ(result, std::vector{9});
  // The only value on offer is the one already held, so there is no solution.
  EXPECT_FALSE(Assigner::Execute(std::vector{1}, std::vector{1}, result));
  EXPECT_TRUE(Assigner::Execute(std::vector{1, 2}, std::vector{1, 2}, result));
  EXPECT_EQ(result, (std::vector{2, 1}));
}

TEST(HistogramCounter, CountsByRange) {
  HistogramCounter counter(std::vector<int32_t>{10, 20});
  for (float value : {10.0f, 10.5f, 25.0f, -3.0f, NAN}) counter.RecordValue(value);
  EXPECT_EQ(counter.GetColumns(), "10;20;21+");
  // Bounds belong to their column: 10 and -3 fall into the first, 10.5 into the second, 25 into
  // the last. NAN is counted nowhere.
  EXPECT_EQ(counter.GetValues(), "2;1;1");
}

}  // namespace core
