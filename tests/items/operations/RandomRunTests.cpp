#include <algorithm>
#include <random>

#include "OperationsFixture.h"
#include "core/events/NetworkProblems.h"
#include "engine/testing/Allocations.h"
#include "items/model/ItemUtils.h"
#include "items/operations/AddItemOperation.h"
#include "items/operations/DropItemOperation.h"
#include "items/operations/EquipItemOperation.h"
#include "items/operations/ExchangeItemOperation.h"
#include "items/operations/MoveStackableItemOperation.h"
#include "items/operations/PickUpItemOperation.h"
#include "items/operations/PickupPredictedItemOperation.h"
#include "items/operations/SplitItemOperation.h"
#include "items/operations/StackItemsOperation.h"
#include "items/operations/SwapItemsOperation.h"

namespace items {

namespace {

// A player who drags things around at random, over a bad connection, while others die and come back: the client can't
// know which of its moves the server will refuse. Now and then the server moves something, too.
class RandomRunTest : public OperationsTest {
 protected:
  void Run(int steps) {
    int problems = 0;
    client.Events.Subscribe<core::CommonNetworkProblemEventArgs>([&](const auto&) { ++problems; }, this);
    containers = {Equip(Bag, kMe, BackpackSlot), Equip(Bag, kOther, BackpackSlot), PutIntoWorld(Bag)};
    containers.push_back(Put(Bag, containers[0], {0, 0}));
    containers.push_back(Put(Bag, containers[2], {0, 0}));
    for (int32_t i = 1; i < 4; ++i) {
      for (const core::UniqueId& container : containers) {
        things.push_back(Put(Plank, container, {i, 0}));
        things.push_back(Put(Stones, container, {i, 2}, 20 * i));
      }
    }
    things.insert(things.end(), containers.begin(), containers.end());
    UpdateWorldItems();
    const auto before = CountUnits(server);

    int succeeded = 0, refused = 0;
    for (int i = 0; i < steps; ++i) {
      clientProcessor.Execute(MakeOperation(), [&](const Result& result) {
        ++(result.Success ? succeeded : refused);
        if (const auto* split = engine::As<SplitItemOperationResponse>(result.Response.get()))
          things.push_back(split->NewItem.Id);
      });
      if (Chance(0.02)) {
        // Apart from what the player does: a move of each side at the same time may cross on the way.
        Pass(10);
        serverProcessor.Execute(MakeServerOperation(), {}, server.Player(kMe).Connection);
        Pass(1);
      }
      if (Chance(0.3)) Pass(0.1f * static_cast<float>(Next(5)));
      if (Chance(0.05)) SetDelay(0.1f * static_cast<float>(Next(4)));
      if (Chance(0.1)) world.DeadPlayers = Chance(0.5) ? std::set<int32_t>{kOther} : std::set<int32_t>{};
    }
    SetDelay(0);
    // Each answer lets the next one go.
    Pass(0.2f * static_cast<float>(steps));

    UpdateWorldItems();
    ExpectSameItems();
    EXPECT_EQ(CountUnits(server), before);
    EXPECT_EQ(problems, 0);
    EXPECT_GT(succeeded, steps / 20);
    EXPECT_GT(refused, steps / 20);
  }

 private:
  size_t Next(size_t count) { return random() % count; }
  bool Chance(double chance) { return static_cast<double>(random()) < chance * 4294967296.0; }
  const core::UniqueId& AnyThing() { return things[Next(things.size())]; }

  ItemOperationPtr MakeOperation() {
    const core::UniqueId &item = AnyThing(), &other = AnyThing(), &container = containers[Next(containers.size())];
    const core::UniqueId& loadout = server.Player(Chance(0.8) ? kMe : kOther).Loadout->Id();
    switch (Next(10)) {
      case 0:
        return std::make_shared<EquipItemOperation>(item, loadout, static_cast<int32_t>(Next(6)));
      case 1:
        return std::make_shared<DropItemOperation>(item);
      case 2:
        return std::make_shared<StackItemsOperation>(item, other);
      case 3:
        return std::make_shared<MoveStackableItemOperation>(item, Chance(0.5) ? other : container, false);
      case 4:
        if (const Item* stack = client.Items.Find(item))
          return std::make_shared<SplitItemOperationRequest>(*stack, static_cast<int32_t>(Next(20)));
        [[fallthrough]];
      case 5:
        return std::make_shared<SwapItemsOperation>(item, other, false);
      case 6:
        return std::make_shared<PickupPredictedItemOperation>(item, loadout);
      default: {
        const Cell cell = Chance(0.5) ? Cell::None : Cell{static_cast<int32_t>(Next(4)), static_cast<int32_t>(Next(6))};
        return std::make_shared<AddItemOperation>(item, container, cell, Chance(0.3));
      }
    }
  }

  ItemOperationPtr MakeServerOperation() {
    const Item *item = server.Items.Find(AnyThing()), *container = server.Items.Find(containers[Next(5)]);
    if (!item || Chance(0.3))
      return std::make_shared<PickUpItemOperation>(AnyThing(), server.Player(kMe).Loadout->Id());
    if (Chance(0.5)) return std::make_shared<MoveStackableItemOperation>(item->Id(), *server.Player(kMe).Loadout, true);
    return std::make_shared<ExchangeItemOperation>(*item, *container->Container(),
                                                   Cell{static_cast<int32_t>(Next(4)), 1});
  }

  // Whatever ends without a place lies in the world.
  void UpdateWorldItems() { client.WorldItems = server.WorldItems = things; }

  // Of each template: splitting and stacking make and end items, but no units.
  static std::map<core::UniqueId, int64_t> CountUnits(const TestSide& side) {
    std::map<core::UniqueId, int64_t> units;
    for (const core::UniqueId& id : side.WorldItems)
      if (const Item* item = side.Items.Find(id)) units[item->TemplateId()] += ItemUtils::GetQuantity(*item);
    return units;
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
