/*
 * Exchanges items between slots, bags, bodies and the ground, and sorts a container, with the same
 * result required on client and server. Swap first tries the operation on the client alone and
 * takes it back, then runs it through both sides and compares them. The steps within a swap test
 * build on each other: items stay where the last successful swap put them, and the lists of events
 * keep growing. The sorting test plays both sides by hand and passes the client's hash code to the
 * server.
 */
#include "OperationsFixture.h"
#include "engine/testing/LogCapture.h"
#include "items/events/ItemEvents.h"
#include "items/operations/moving/SortItemsContainerOperation.h"
#include "items/operations/moving/SwapItemsOperation.h"

namespace items {

namespace {

class SwapItemsTest : public OperationsTest {
 protected:
  Result Swap(const core::UniqueId& origin, const core::UniqueId& target, bool forceDropItem = false) {
    // A refused or reverted swap must leave no trace.
    const auto before = client.Describe();
    const core::ConnectionIdPtr& me = client.Player(kMe).Connection;
    SwapItemsOperation trial(origin, target, forceDropItem);
    // The revert runs only if the local run succeeded. A refused run must have changed nothing by
    // itself, which the next line checks as well.
    EXPECT_TRUE(!trial.ExecuteLocally(client.Context, me) || trial.RevertLocally(client.Context, me));
    EXPECT_EQ(client.Describe(), before);
    const Result result = Execute(std::make_shared<SwapItemsOperation>(origin, target, forceDropItem));
    ExpectSameItems();
    EXPECT_EQ(client.ConfirmedMoves, server.ConfirmedMoves);
    return result;
  }
  // Reads the server's loadout; Swap has already compared the items of both sides.
  Item* InSlot(int32_t playerId, TestSlot slot) { return server.Player(playerId).Loadout->GetItemFromSlot(slot); }

  engine::LogCapture log;
};

}  // namespace

TEST_F(SwapItemsTest, ExchangesASlotWithAnyPlace) {
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot), first = Equip(Rifle, kMe, WeaponSlot);
  const core::UniqueId second = Put(Rifle, bag, {1, 1}), theirs = Equip(Rifle, kOther, WeaponSlot);
  const core::UniqueId stones = Put(Stones, bag, {0, 0}), ground = PutIntoWorld(Rifle);
  std::vector<core::UniqueId> taken, spawned;
  server.Events.Subscribe<ItemTakenServerOnlyEventArgs>([&](const auto& e) { taken.push_back(e.ItemId); }, this);
  server.Events.Subscribe<SpawnItemEventArgs>([&](const auto& e) { spawned.push_back(e.ItemId); }, this);
  for (TestSide* side : {&client, &server}) side->WorldItems.insert(side->WorldItems.end(), {first, second, theirs});

  EXPECT_TRUE(Swap(second, first).Success);
  EXPECT_EQ(InSlot(kMe, WeaponSlot)->Id(), second);
  EXPECT_EQ(server.Items.Find(first)->Parent()->Id(), bag);
  EXPECT_TRUE(taken.empty());  // both rifles were the player's own before

  EXPECT_FALSE(Swap(theirs, second).Success);  // the other player is alive
  EXPECT_FALSE(Swap(stones, first).Success);   // neither item is in a slot
  EXPECT_FALSE(Swap(stones, bag).Success);     // the stones lie in the bag
  // These refusals are ordinary answers and must not be logged as errors about invalid arguments.
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Invalid arguments"), 0) << log.Text();
  world.DeadPlayers = {kOther};
  EXPECT_TRUE(Swap(second, theirs).Success);
  EXPECT_EQ(InSlot(kMe, WeaponSlot)->Id(), theirs);
  EXPECT_EQ(InSlot(kOther, WeaponSlot)->Id(), second);

  // The rifle on the ground has no slot or cell to offer in exchange, so with forceDropItem the
  // player's rifle is dropped and spawns in the world.
  EXPECT_TRUE(Swap(ground, theirs, true).Success);
  EXPECT_EQ(InSlot(kMe, WeaponSlot)->Id(), ground);
  EXPECT_EQ(spawned, std::vector{theirs});
}

TEST_F(SwapItemsTest, DropsItemsThatLoseTheirRoom) {
  const core::UniqueId plate = Equip(Plate, kMe, VestSlot), bag = Equip(Bag, kMe, BackpackSlot);
  const core::UniqueId vest = PutIntoWorld(Vest);
  for (TestSide* side : {&client, &server}) side->WorldItems.insert(side->WorldItems.end(), {plate, bag});
  std::vector<core::UniqueId> spawned;
  server.Events.Subscribe<SpawnItemEventArgs>([&](const auto& e) { spawned.push_back(e.ItemId); }, this);

  world.IsBattleSession = false;  // between raids there is no ground to drop items on
  // The vest lies in the world and leaves no cell for the plate, so this swap can only succeed by
  // dropping something.
  EXPECT_EQ(Swap(vest, plate).ErrorInfo.ErrorCode, ErrorCodes::NotEnoughSpace);
  world.IsBattleSession = true;
  EXPECT_TRUE(Swap(vest, plate).Success);
  EXPECT_EQ(InSlot(kMe, VestSlot)->Id(), vest);
  EXPECT_FALSE(InSlot(kMe, BackpackSlot));
  // The vest costs the player the bag as well as the plate, and the plate is dropped first.
  EXPECT_EQ(spawned, (std::vector{plate, bag}));
}

TEST_F(SwapItemsTest, TakesPartsOfBodies) {
  const core::UniqueId frame = Equip(FrameTorso, kMe, TorsoSlot), theirs = Equip(SteelTorso, kOther, TorsoSlot);
  const core::UniqueId found = PutIntoWorld(SteelTorso), rifle = Equip(Rifle, kMe, WeaponSlot);
  std::vector<core::UniqueId> spawned;
  server.Events.Subscribe<SpawnItemEventArgs>([&](const auto& e) { spawned.push_back(e.ItemId); }, this);

  EXPECT_FALSE(Swap(found, rifle).Success);
  // The exchange with a frame depends on this setting, so it is reset before the swap that has to
  // work.
  configVars.Get("game.swap_body_parts_to_frame_enable")->SetValue("false");
  EXPECT_FALSE(Swap(found, frame).Success);
  configVars.ResetAllToDefault();
  EXPECT_TRUE(Swap(found, frame).Success);
  EXPECT_EQ(InSlot(kMe, TorsoSlot)->Id(), found);
  // The frame that the steel torso replaces is not dropped on the ground.
  EXPECT_TRUE(spawned.empty());

  // A dead player gets no torso in exchange.
  world.DeadPlayers = {kOther};
  EXPECT_TRUE(Swap(found, theirs).Success);
  EXPECT_EQ(InSlot(kMe, TorsoSlot)->Id(), theirs);
  EXPECT_FALSE(InSlot(kOther, TorsoSlot));
  EXPECT_EQ(spawned, std::vector{found});

  // The last swap left the dead player's torso slot empty, so a frame can be put into it.
  const core::UniqueId theirFrame = Equip(FrameTorso, kOther, TorsoSlot);
  EXPECT_TRUE(Swap(theirs, theirFrame).Success);
  EXPECT_EQ(InSlot(kMe, TorsoSlot)->Id(), theirFrame);
  EXPECT_EQ(spawned, (std::vector{found, theirs})) << "a torso may vanish only if it belongs to the frame";
}

TEST_F(OperationsTest, BothSidesSortAlike) {
  engine::LogCapture log;
  world.IsBattleSession = false;
  const core::UniqueId crate = PutIntoWorld(Bag);
  // The planks lie scattered with gaps between them, so sorting has something to move.
  for (const Cell cell : {Cell{0, 4}, Cell{2, 1}, Cell{3, 3}}) Put(Plank, crate, cell);
  Put(Stones, crate, {1, 1}, 7);
  const auto before = client.Describe();
  const auto sort = [&] { return std::make_shared<SortItemsContainerOperation>(crate, SortingData::CreateDefault()); };

  // Only the meta server sorts, so the test passes the request on without a battle connection.
  const auto request = sort();
  ASSERT_TRUE(request->ExecuteLocally(client.Context, nullptr));
  EXPECT_NE(client.Describe(), before);
  SortItemsContainerOperation received(crate, request->SortingData);
  // The server sorts for itself and checks its result against this value, which is copied only
  // after the client has sorted.
  received.CheckingSortingHashCode = request->CheckingSortingHashCode;
  received.ExecuteAuthoritative(server.Context, nullptr);
  EXPECT_EQ(received.ErrorCode, ErrorCodes::None);
  ExpectSameItems();
  EXPECT_TRUE(request->RevertLocally(client.Context, nullptr));
  EXPECT_EQ(client.Describe(), before);

  // With one item fewer the server's result no longer matches the value from the client. The
  // server must report that and leave the crate as it was.
  server.Items.Find(crate)->Container()->RemoveItem(*server.Items.Find(crate)->Container()->GetItemAt({0, 0}));
  const auto unchanged = server.Describe();
  received.ExecuteAuthoritative(server.Context, nullptr);
  EXPECT_EQ(received.ErrorCode, ErrorCodes::InvalidSortResult);
  EXPECT_EQ(server.Describe(), unchanged);
}

}  // namespace items
