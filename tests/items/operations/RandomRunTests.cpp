#include <random>

#include "OperationsFixture.h"
#include "core/events/NetworkProblems.h"
#include "engine/testing/Allocations.h"
#include "items/operations/AddItemOperation.h"

namespace items {

namespace {

// A player who drags things around at random, over a bad connection, while others die and come back: the client can't
// know which of its moves the server will refuse.
class RandomRunTest : public OperationsTest {
 protected:
  void Run(int steps) {
    int problems = 0;
    client.Events.Subscribe<core::CommonNetworkProblemEventArgs>([&](const auto&) { ++problems; }, this);
    containers = {Equip(Bag, kMe, BackpackSlot), Equip(Bag, kOther, BackpackSlot), PutIntoWorld(Bag)};
    containers.push_back(Put(Bag, containers[0], {0, 0}));
    containers.push_back(Put(Bag, containers[2], {0, 0}));
    things = {containers[3], containers[4]};
    for (int32_t i = 1; i < 4; ++i) {
      for (const core::UniqueId& container : containers) {
        things.push_back(Put(Plank, container, {i, 0}));
        things.push_back(Put(Stones, container, {i, 2}, i));
      }
    }

    int succeeded = 0, refused = 0;
    for (int i = 0; i < steps; ++i) {
      clientProcessor.Execute(MakeOperation(), [&](const Result& result) { ++(result.Success ? succeeded : refused); });
      if (Chance(0.3)) Pass(0.1f * static_cast<float>(Next(5)));
      if (Chance(0.05)) SetDelay(0.1f * static_cast<float>(Next(4)));
      if (Chance(0.1)) world.DeadPlayers = Chance(0.5) ? std::set<int32_t>{kOther} : std::set<int32_t>{};
    }
    SetDelay(0);
    // Each answer lets the next one go.
    Pass(0.2f * static_cast<float>(steps));

    ExpectSameItems();
    EXPECT_EQ(client.Describe().size(), things.size() + 3);
    EXPECT_EQ(problems, 0);
    EXPECT_GT(succeeded, steps / 20);
    EXPECT_GT(refused, steps / 20);
  }

 private:
  size_t Next(size_t count) { return random() % count; }
  bool Chance(double chance) { return static_cast<double>(random()) < chance * 4294967296.0; }

  ItemOperationPtr MakeOperation() {
    const Cell cell = Chance(0.5) ? Cell::None : Cell{static_cast<int32_t>(Next(4)), static_cast<int32_t>(Next(6))};
    return std::make_shared<AddItemOperation>(things[Next(things.size())], containers[Next(containers.size())], cell,
                                              Chance(0.3));
  }

  std::mt19937 random{20261222};
  std::vector<core::UniqueId> containers;
  std::vector<core::UniqueId> things;
};

}  // namespace

TEST_F(RandomRunTest, BothSidesEndWithTheSameItems) {
  Run(1000);
}

TEST_F(RandomRunTest, AMoveCostsTheSameHoweverManyThereWere) {
  const core::UniqueId crate = PutIntoWorld(Bag), stones = Put(Stones, crate, {0, 0});
  const auto move = [&](int times) {
    const size_t before = engine::AllocationCount();
    for (int i = 0; i < times; ++i)
      EXPECT_TRUE(Execute(std::make_shared<AddItemOperation>(stones, crate, Cell{i % 4, i % 5})).Success);
    return engine::AllocationCount() - before;
  };
  move(200);
  const size_t first = move(1000), later = (move(2000), move(1000));
  EXPECT_NEAR(static_cast<double>(later), static_cast<double>(first), 100);
  EXPECT_LT(later / 1000, 100);  // on both sides together, with their messages and log entries
}

// By hand: --gtest_also_run_disabled_tests --gtest_filter=*ForLong*
TEST_F(RandomRunTest, DISABLED_BothSidesEndWithTheSameItemsForLong) {
  Run(100000);
}

}  // namespace items
