#include <gtest/gtest.h>

#include "core/utils/ObjectPool.h"
#include "core/utils/RevertStack.h"

namespace core {

TEST(ObjectPool, HandsOutTheLastReturnedObjectEmpty) {
  using Pool = ObjectPool<std::vector<short>>;
  Pool::Handle first = Pool::Get(), second = Pool::Get();
  const std::vector<short>*firstList = first.get(), *secondList = second.get();
  ASSERT_NE(firstList, secondList);
  first->push_back(1);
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
  stack.Push([&] { return canUndo; });
  stack.Push([&] { undone += 'c'; });

  EXPECT_FALSE(stack.RevertAll());
  EXPECT_EQ(undone, "c");
  EXPECT_TRUE(stack.RevertAll());
  EXPECT_EQ(undone, "ca");
  EXPECT_TRUE(stack.RevertAll());
}

}  // namespace core
