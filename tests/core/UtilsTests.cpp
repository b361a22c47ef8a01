/*
 * Checks the small helpers of core by their visible results: which object a pool hands out, which
 * actions run, which text is logged or formatted. Each test builds its own stacks, counters and
 * log capture. The pools are the exception: they are reached through static calls, so a returned
 * object outlives its handle.
 */
#include <gtest/gtest.h>

#include "core/utils/EnumUtils.h"
#include "core/utils/ListUtils.h"
#include "core/utils/LoggerUtils.h"
#include "core/utils/MemoryUtils.h"
#include "core/utils/ObjectPool.h"
#include "core/utils/PerformanceCounter.h"
#include "core/utils/RevertStack.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"

namespace core {

TEST(ObjectPool, HandsOutTheLastReturnedObjectEmpty) {
  using Pool = ObjectPool<std::vector<short>>;
  Pool::Handle first = Pool::Get(), second = Pool::Get();
  // The addresses are noted now because both handles are reset before the comparison.
  const std::vector<short>*firstList = first.get(), *secondList = second.get();
  ASSERT_NE(firstList, secondList);
  first->push_back(1);
  // `first` goes back last, so the next Get must return it, emptied of the 1. With that handle
  // still held, a further Get falls back to `second`'s list.
  second.reset();
  first.reset();

  first = Pool::Get();
  EXPECT_EQ(first.get(), firstList);
  EXPECT_TRUE(first->empty());
  EXPECT_EQ(Pool::Get().get(), secondList);
}

TEST(HashSetPool, HoldsEachElementOnce) {
  const std::vector<int> numbers = {3, 1, 3};
  EXPECT_EQ(*HashSetPool<int>::Get(numbers), (engine::OrderedSet<int>{3, 1}));
}

TEST(RevertStack, UndoesNewestFirstAndStopsAtAFailure) {
  std::string undone;
  bool canUndo = false;
  RevertStack stack;
  stack.Push([&] { undone += 'a'; });
  // An action that returns false stops the run, and one that returns nothing counts as done.
  // canUndo stays false throughout, so the second RevertAll can only succeed because the failed
  // action has already left the stack.
  stack.Push([&] { return canUndo; });
  stack.Push([&] { undone += 'c'; });

  EXPECT_FALSE(stack.RevertAll());
  EXPECT_EQ(undone, "c");
  EXPECT_TRUE(stack.RevertAll());
  EXPECT_EQ(undone, "ca");
  EXPECT_TRUE(stack.RevertAll());
}

TEST(ListUtils, MissingListsCountAsEmpty) {
  // The optional holds no list at all, while the pointer holds a list without elements.
  EXPECT_TRUE(ListUtils::IsNullOrEmpty(std::optional<std::vector<int>>()));
  EXPECT_TRUE(ListUtils::IsNullOrEmpty(std::make_unique<std::vector<int>>()));
  EXPECT_FALSE(ListUtils::IsNullOrEmpty(std::optional(engine::OrderedMap<int, int>{{1, 1}})));
}

// As an unsigned byte, -1 is 255, so Lost sorts after 0 and 1.
enum class Signal : int8_t { Lost = -1, Weak = 0, Strong = 1 };
static void Describe(engine::TypeBuilder<Signal>& t) {
  t.Value("Lost", Signal::Lost).Value("Weak", Signal::Weak).Value("Strong", Signal::Strong);
}

TEST(EnumUtils, ListsValuesByUnsignedNumber) {
  EXPECT_EQ(EnumUtils::GetValues<Signal>(), (std::vector{Signal::Weak, Signal::Strong, Signal::Lost}));
  // Values passed in are left out of the result, and naming one twice throws.
  EXPECT_EQ(EnumUtils::GetValues({Signal::Strong}), (std::vector{Signal::Weak, Signal::Lost}));
  EXPECT_THROW(EnumUtils::GetValues({Signal::Weak, Signal::Weak}), engine::Error);
}

TEST(LoggerUtils, AddsTheCallsThatLedHere) {
  engine::LogCapture log;
  LoggerUtils::ErrorWithCallstack(engine::Logger::Get("Test"), "No {Name} here", "item");
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "No item here\nat "), 1) << log.Text();
}

TEST(MemoryUtils, TellsOneMegabyteInKilobytes) {
  // Exactly 1024 KB is still told in KB; one byte more switches the unit.
  EXPECT_EQ(MemoryUtils::GetMemoryInReadableFormat(1'048'576), "1024.000 KB");
  EXPECT_EQ(MemoryUtils::GetMemoryInReadableFormat(1'048'577), "1.000 MB");
}

TEST(SamplesAverageCounter, AveragesTheLastOrAllSamples) {
  // After 1 to 5, the last four average 14 / 4 = 3.5 and all five 15 / 5 = 3. Without samples the
  // result is 0, not a division by zero.
  SamplesAverageCounter last(4, false), all(4, true);
  EXPECT_EQ(last.CalculateAverage(), 0);
  EXPECT_EQ(all.CalculateAverage(), 0);
  for (float value : {1.0f, 2.0f, 3.0f, 4.0f, 5.0f}) {
    last.RecordValue(value);
    all.RecordValue(value);
  }
  EXPECT_EQ(last.CalculateAverage(), 3.5f);
  EXPECT_EQ(all.CalculateAverage(), 3);
}

TEST(PerformanceCounter, ForgetsOldPeaks) {
  PerformanceCounter counter(4, 5, false);
  counter.RecordValue(100, 1);
  // The peak of 100 outlasts five more records and is gone with the sixth.
  for (int i = 0; i < 5; ++i) {
    counter.RecordValue(10, 1);
    EXPECT_EQ(counter.MaxValue(), 100) << i;
  }
  counter.RecordValue(10, 1);
  EXPECT_EQ(counter.MaxValue(), 10);

  counter.RecordValues(std::vector<float>{30, 0, 20}, 1);
  EXPECT_EQ(counter.MaxValue(), 30);
  EXPECT_EQ(counter.CurrentSampleValue(), 20);
  EXPECT_EQ(counter.MinValue(), 20) << "a minimum of 0 counts as unset";
}

}  // namespace core
