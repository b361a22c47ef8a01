/*
 * Moves, merges and splits stacks on a client and a server and checks that both end with the same
 * items. Stones stack up to 60; what doesn't fit stays in the source, and a source that becomes
 * empty disappears. Operations run through the processors, while some bad requests go straight to
 * the server, which must refuse them on its own. With a delay set, the tests also cover operations
 * that are still waiting for their answer.
 */
#include "OperationsFixture.h"
#include "engine/testing/LogCapture.h"
#include "items/components/StackableComponent.h"
#include "items/model/BaseComponent.h"
#include "items/model/StatusesComponent.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/MoveStackableItemOperation.h"
#include "items/operations/moving/SplitItemOperation.h"
#include "items/operations/moving/StackItemsOperation.h"

namespace items {

namespace {

class StackItemsTest : public OperationsTest {
 protected:
  // A stack that no longer exists counts as 0, so a used-up source can be compared like the
  // others.
  static int32_t Quantity(const TestSide& side, const core::UniqueId& id) {
    const Item* item = side.Items.Find(id);
    return item ? item->GetComponent<StackableComponent>()->Quantity : 0;
  }

  const core::UniqueId crate = PutIntoWorld(Bag);
  engine::LogCapture log;
};

}  // namespace

TEST_F(StackItemsTest, FillsUpAndComesBack) {
  struct {
    // With the limit of 60, a stack of 50 has room for 10 of the 30 stones, which leaves 20; a
    // stack of 10 takes all 30 and the source is gone.
    int32_t source, destination, sourceAfter, destinationAfter;
  } const cases[] = {{30, 50, 20, 60}, {30, 10, 0, 40}};
  for (const auto& c : cases) {
    const core::UniqueId source = Put(Stones, crate, {2, 4}, c.source),
                         target = Put(Stones, crate, {3, 5}, c.destination);
    // Only the target is marked Mint, so the merged stack has to lose the status.
    for (TestSide* side : {&client, &server})
      side->Items.Find(target)->GetComponent<StatusesComponent>()->AddStatuses(ItemStatusId::Mint);
    const auto before = client.Describe();
    StackItemsOperation reverted(source, target);
    ASSERT_TRUE(reverted.ExecuteLocally(client.Context, client.Player(kMe).Connection));
    EXPECT_EQ(Quantity(client, source), c.sourceAfter);
    EXPECT_EQ(Quantity(client, target), c.destinationAfter);
    EXPECT_TRUE(reverted.RevertLocally(client.Context, client.Player(kMe).Connection));
    EXPECT_EQ(client.Describe(), before);

    EXPECT_TRUE(Execute(std::make_shared<StackItemsOperation>(source, target)).Success);
    EXPECT_EQ(server.Items.Find(target)->GetComponent<StatusesComponent>()->SelfStatuses(), ItemStatusId::None);
    ExpectSameItems();
    // Frees both cells for the next case.
    for (TestSide* side : {&client, &server}) side->Items.Find(crate)->Container()->RemoveAllItems();
  }
}

TEST_F(StackItemsTest, StacksOnlyEqualItems) {
  const core::UniqueId stones = Put(Stones, crate, {0, 0}, 5), cartridges = Put(Cartridges, crate, {1, 0}, 5);
  const core::UniqueId full = Put(Stones, crate, {2, 0}, 60);
  const auto before = server.Describe();
  // In turn: the source itself, another kind of item, a full stack, and the container the source
  // lies in.
  for (const core::UniqueId& target : {stones, cartridges, full, crate}) {
    StackItemsOperation request(stones, target, true);  // `true` claims that the client has checked the request
    EXPECT_FALSE(clientProcessor.CanExecute(request, nullptr));
    // Goes past the client's check, so this tests the server's own refusal.
    SendToServer(request);
  }
  EXPECT_EQ(server.Describe(), before);
}

TEST_F(StackItemsTest, FillsExistingStacksBeforeTakingRoom) {
  const core::UniqueId first = Put(Stones, crate, {0, 0}, 40), second = Put(Stones, crate, {1, 0}, 30);
  const core::UniqueId moved = PutIntoWorld(Stones, 60), last = PutIntoWorld(Stones, 10);
  // The 60 stones fill up the first stack with 20 and the second with 30. The remaining 10 take a
  // cell of their own and keep the id of the moved stack.
  EXPECT_TRUE(Execute(std::make_shared<MoveStackableItemOperation>(moved, crate, false)).Success);
  EXPECT_EQ(Quantity(server, first), 60);
  EXPECT_EQ(Quantity(server, second), 60);
  EXPECT_EQ(Quantity(server, moved), 10);
  EXPECT_EQ(server.Items.Find(moved)->Parent(), server.Items.Find(crate));
  ExpectSameItems();
  // Now only the stack of 10 has room, so these stones merge into it and their id disappears.
  EXPECT_TRUE(Execute(std::make_shared<MoveStackableItemOperation>(last, crate, false)).Success);
  EXPECT_EQ(Quantity(server, moved), 20);
  EXPECT_FALSE(server.Items.Find(last));
  ExpectSameItems();
}

TEST_F(StackItemsTest, ServersMoveStacksIntoLoadouts) {
  const core::UniqueId moved = PutIntoWorld(Stones, 60);
  const auto pickUp = [&](const core::UniqueId& stack) {
    const bool isDone =
        serverProcessor.Execute(std::make_shared<MoveStackableItemOperation>(stack, *server.Player(kMe).Loadout, true),
                                {}, server.Player(kMe).Connection);
    Pass(1);
    ExpectSameItems();
    return isDone;
  };
  EXPECT_FALSE(pickUp(moved));  // stacks don't go into slots
  for (const TestSlot slot : {WeaponSlot, SafeStashSlot, TorsoSlot}) Equip(Plank, kMe, slot);
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot), stones = Put(Stones, bag, {0, 0}, 50);
  const auto setSearched = [&](bool isSearched) {
    for (TestSide* side : {&client, &server}) side->Player(kMe).Statuses.SetIsInspected(bag, isSearched);
  };
  setSearched(true);
  EXPECT_TRUE(pickUp(moved));
  // The stack in the bag takes 10 stones, and the other 50 get their own cell under the id of the
  // moved stack.
  EXPECT_EQ(Quantity(client, stones), 60);
  EXPECT_EQ(Quantity(client, moved), 50);
  EXPECT_EQ(client.Items.Find(moved)->Parent(), client.Items.Find(bag));

  setSearched(false);
  EXPECT_TRUE(pickUp(PutIntoWorld(Stones, 5)));
  EXPECT_EQ(Quantity(server, moved), 50) << "stacks in a bag that wasn't searched are not filled up";
}

TEST_F(StackItemsTest, OperationsContinueDuringAPendingSplit) {
  const core::UniqueId stones = Put(Stones, crate, {0, 0}, 30), few = Put(Stones, crate, {3, 0}, 40);
  const core::UniqueId plank = Put(Plank, crate, {3, 4});
  std::vector<bool> results;
  // Results are recorded in the order in which the operations finish, not in the order of these
  // calls.
  const auto execute = [&](const ItemOperationPtr& operation) {
    EXPECT_TRUE(clientProcessor.Execute(operation, [&](const Result& result) { results.push_back(result.Success); }));
  };
  SetDelay(0.3f);
  execute(std::make_shared<SplitItemOperationRequest>(*client.Items.Find(stones), 12));
  // The place where the server will put the new stack.
  execute(std::make_shared<AddItemOperation>(plank, crate, Cell{1, 0}));
  execute(std::make_shared<StackItemsOperation>(stones, few));
  Pass(5);
  EXPECT_EQ(results, (std::vector{false, true, true}));  // the split makes the plank's operation fail first
  // The server splits before it stacks, so 30 - 12 = 18 stones are left to join the 40.
  EXPECT_EQ(Quantity(client, few), 58);
  EXPECT_FALSE(client.Items.Find(stones));
  ExpectSameItems();
}

TEST_F(StackItemsTest, AcceptsWhatAnotherPlayerMakesImpossibleMeanwhile) {
  const core::UniqueId stones = Put(Stones, crate, {0, 0}, 30), more = Put(Stones, crate, {1, 0}, 5);
  SetDelay(0.3f);
  std::vector<bool> results;
  // Marks the stones as in use on the client only, as if somebody else had begun a continuous
  // operation with them.
  const auto mark = [&](std::optional<ContinuousOperationDto> use) {
    client.Items.Find(stones)->GetComponent<BaseComponent>()->SetParticipateInContinuousOperation(std::move(use));
  };
  const auto doWhileOtherBegins = [&](const ItemOperationPtr& operation) {
    clientProcessor.Execute(operation, [&](const Result& result) { results.push_back(result.Success); });
    // The request is on its way by now but its answer isn't back, so the mark falls between the
    // two. The answer then comes during the longer Pass, while the stones are still in use.
    Pass(0.1f);
    clientProcessor.ApplyState([&] { mark(ContinuousOperationDto{.OperationId = 1}); });
    Pass(1);
    mark(std::nullopt);
  };
  doWhileOtherBegins(std::make_shared<SplitItemOperationRequest>(*client.Items.Find(stones), 12));
  EXPECT_EQ(Quantity(client, stones), 18);
  doWhileOtherBegins(std::make_shared<StackItemsOperation>(more, stones));
  EXPECT_EQ(Quantity(client, stones), 23);
  EXPECT_EQ(results, (std::vector{true, true})) << "the server has done it before";
  ExpectSameItems();
}

TEST_F(StackItemsTest, Splits) {
  const core::UniqueId stones = Put(Stones, crate, {0, 0}, 30);
  const auto split = [&](int32_t count) {
    return std::make_shared<SplitItemOperationRequest>(*client.Items.Find(stones), count);
  };
  EXPECT_TRUE(Execute(split(12)).Success);
  EXPECT_EQ(Quantity(client, stones), 18);
  EXPECT_EQ(Quantity(client, client.Items.Find(crate)->Container()->GetItemAt({1, 0})->Id()), 12);
  ExpectSameItems();

  const auto before = server.Describe();
  // A negative number, nothing, and the whole stack of 18: a split must move at least one stone
  // and leave at least one. The request is built with a valid count, which is then overwritten.
  for (const int32_t count : {-1000, 0, 18}) {
    const auto request = split(1);
    request->Count = count;
    SendToServer(*request);
    EXPECT_EQ(server.Describe(), before) << count;
  }
  // Fills the free cells of the 4 by 6 bag, so the split below has nowhere to put its new stack.
  for (int32_t i = 0; i < 24; ++i)
    if (!client.Items.Find(crate)->Container()->GetItemAt({i % 4, i / 4})) Put(Cartridges, crate, {i % 4, i / 4});
  const auto request = split(5);
  EXPECT_FALSE(Execute(request).Success);
  EXPECT_EQ(request->ErrorCode, ErrorCodes::NotEnoughSpace);
}

}  // namespace items
