/*
 * Checks moving an item into a container, a weapon or another cell with AddItemOperation,
 * including refusals and undoing. Tests lay out bags and equipment, run an operation, and then
 * compare its result, its ErrorCode and the items on the client and the server. Refused operations
 * must leave the items as they were. World state such as battle sessions and dead players is
 * switched between runs to show which rule decides.
 */
#include "OperationsFixture.h"
#include "engine/testing/LogCapture.h"
#include "items/events/ItemEvents.h"
#include "items/operations/moving/AddItemOperation.h"

namespace items {

namespace {

class AddItemTest : public OperationsTest {
 protected:
  // With Cell::None the operation looks for a free place itself.
  static std::shared_ptr<AddItemOperation> Add(const core::UniqueId& item, const core::UniqueId& destination,
                                               Cell position = Cell::None, bool rotate = false) {
    return std::make_shared<AddItemOperation>(item, destination, position, rotate);
  }

  engine::LogCapture log;
};

}  // namespace

TEST_F(AddItemTest, MovesItemsOnBothSidesAndRaisesEvents) {
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot), crate = PutIntoWorld(Bag);
  const core::UniqueId plank = Put(Plank, crate, {0, 0});
  std::vector<std::string> events;
  server.Events.Subscribe<ItemRemovedEventArgs>(
      [&](const auto& e) { events.push_back("-" + e.ContainerItemId.ToString()); }, this);
  server.Events.Subscribe<ItemAddedEventArgs>(
      [&](const auto& e) { events.push_back("+" + e.ContainerItemId.ToString()); }, this);
  server.Events.Subscribe<ItemMovedEventArgs>([&](const auto&) { events.push_back("moved"); }, this);
  server.Events.Subscribe<ItemTakenServerOnlyEventArgs>([&](const auto&) { events.push_back("taken"); }, this);

  EXPECT_TRUE(Execute(Add(plank, bag)).Success);
  // The plank is already in the bag, so this is a move within one container. It raises a single
  // moved event, where the step from crate to bag raised taken, removed and added.
  EXPECT_TRUE(Execute(Add(plank, bag, {1, 0}, true)).Success);
  EXPECT_TRUE(server.Items.Find(plank)->IsRotated());
  ExpectSameItems();
  server.Events.Update();
  EXPECT_EQ(events, (std::vector<std::string>{"taken", "-" + crate.ToString(), "+" + bag.ToString(), "moved"}));
}

TEST_F(AddItemTest, RefusalsGiveAnErrorCodeAndChangeNothing) {
  const core::UniqueId crate = PutIntoWorld(Bag), plank = Put(Plank, crate, {3, 0}), trader = PutIntoWorld(Trader);
  const core::UniqueId full = PutIntoWorld(Bag);
  // Stones go on a checkerboard of 4 by 6 cells: column 0 gets rows 1, 3 and 5, column 1 rows 0, 2
  // and 4. No two free cells touch, so a plank fits neither way.
  for (int32_t i = 0; i < 4; ++i)
    // Leaves room only for items of a single cell.
    for (int32_t j = (i + 1) % 2; j < 6; j += 2) Put(Stones, full, {i, j});
  const auto before = client.Describe();
  // The operation stores its own ErrorCode, so each case has its own object. None means that the
  // refusal has no specific code to show. The number streamed into the checks is the index of the
  // failing case.
  struct {
    std::shared_ptr<AddItemOperation> operation;
    ErrorCodes errorCode;
  } const cases[] = {
      {Add(plank, full), ErrorCodes::NotEnoughSpace},
      {Add(plank, full, {0, 0}), ErrorCodes::NotEnoughSpace},
      {Add(plank, crate, {3, 0}, true), ErrorCodes::NotEnoughSpace},  // the turned plank would reach over the edge
      {Add(plank, trader), ErrorCodes::None},
      {Add(plank, plank), ErrorCodes::None},
      {Add(crate, crate), ErrorCodes::None},
      {Add(plank, core::UniqueId::New()), ErrorCodes::None},
  };
  for (const auto& c : cases) {
    EXPECT_FALSE(clientProcessor.Execute(c.operation)) << &c - cases;
    EXPECT_EQ(c.operation->ErrorCode, c.errorCode) << &c - cases;
    EXPECT_EQ(client.Describe(), before) << &c - cases;
  }
}

// The stash of a new account says of its rifle nothing about searching.
TEST_F(AddItemTest, AttachesModulesToWeaponsThatNobodyHasSearched) {
  const core::UniqueId crate = PutIntoWorld(Bag), rifle = Put(Rifle, crate, {0, 0});
  const core::UniqueId magazine = Put(Magazine, crate, {0, 1});
  server.Items.Find(rifle)->Container()->SetInspected(false);
  EXPECT_TRUE(Execute(Add(magazine, rifle)).Success);
  ExpectSameItems();
}

TEST_F(AddItemTest, AttachesModulesWhereTheWeaponHasRoomToGrow) {
  const core::UniqueId crate = PutIntoWorld(Bag), rifle = Put(Rifle, crate, {0, 0});
  const core::UniqueId magazine = Put(Magazine, crate, {0, 1}), suppressor = Put(Suppressor, crate, {1, 1});
  const core::UniqueId stones = Put(Stones, crate, {2, 0});
  EXPECT_TRUE(Execute(Add(magazine, rifle)).Success);
  // The suppressor makes the rifle 3 cells wide, so it would reach over the stones at {2, 0}. Once
  // they have moved away, the same request succeeds.
  const auto blocked = Add(suppressor, rifle);
  EXPECT_FALSE(Execute(blocked).Success);
  EXPECT_EQ(blocked->ErrorCode, ErrorCodes::NotEnoughSpaceAfterResizeItem);
  EXPECT_TRUE(Execute(Add(stones, crate, {3, 5})).Success);
  EXPECT_TRUE(Execute(Add(suppressor, rifle)).Success);
  EXPECT_EQ(server.Items.Find(rifle)->Size(), (ItemSize{3, 1}));
  // The magazine and the suppressor are both attached by now, and this refusal carries a different
  // code from the one for lack of room.
  const auto second = Add(stones, rifle);
  EXPECT_FALSE(Execute(second).Success);
  EXPECT_EQ(second->ErrorCode, ErrorCodes::WeaponSlotIsBusy);
  ExpectSameItems();
}

TEST_F(AddItemTest, AWeaponThatMadeRoomForAPartReturnsWithoutIt) {
  const core::UniqueId crate = PutIntoWorld(Bag), rifle = Put(Rifle, crate, {2, 0});
  const core::UniqueId suppressor = Put(Suppressor, crate, {1, 0});
  const auto before = client.Describe();
  const auto add = Add(suppressor, rifle);
  ASSERT_TRUE(add->ExecuteLocally(client.Context, nullptr));
  // At column 2 a rifle 3 cells wide would leave the 4 columns of the crate, so it moves to column
  // 1, into the cell that the suppressor has just given up.
  EXPECT_EQ(client.Items.Find(crate)->Container()->GetItemPosition(*client.Items.Find(rifle)), (Cell{1, 0}));
  // Undoing has to put the rifle back at column 2 as well as detach the part, because both need
  // the cell {1, 0}. Comparing the whole description covers both.
  ASSERT_TRUE(add->RevertLocally(client.Context, nullptr));
  EXPECT_EQ(client.Describe(), before);
}

TEST_F(AddItemTest, KeepsRequiredPartsInAnEquippedWeapon) {
  const core::UniqueId crate = PutIntoWorld(Bag), spare = Put(Rifle, crate, {0, 0}),
                       inSpare = Put(Magazine, spare, {0, 0});
  const core::UniqueId rifle = Equip(Rifle, kMe, WeaponSlot), magazine = Put(Magazine, rifle, {0, 0});
  // A required magazine may leave a rifle that merely lies in a crate. The same move from the
  // equipped rifle is refused, with a code that depends on whether a battle is on.
  EXPECT_TRUE(Execute(Add(inSpare, crate)).Success);
  for (const bool isBattle : {true, false}) {
    world.IsBattleSession = isBattle;
    const auto operation = Add(magazine, crate);
    EXPECT_FALSE(Execute(operation).Success);
    EXPECT_EQ(operation->ErrorCode, isBattle ? ErrorCodes::IsRequiredToEquipInSession : ErrorCodes::IsRequiredToEquip);
  }
  ExpectSameItems();
}

TEST_F(AddItemTest, LeavesTheSafeStashInItsSlot) {
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot), stash = Equip(Stones, kMe, SafeStashSlot);
  // The bag is empty and has room for the stones, so the refusal comes from the slot that they are
  // in.
  EXPECT_FALSE(Execute(Add(stash, bag)).Success);
  EXPECT_TRUE(server.Player(kMe).Loadout->ContainsItem(stash));
  ExpectSameItems();
}

TEST_F(AddItemTest, RefusesItemsOfLivingPlayers) {
  const core::UniqueId mine = Equip(Bag, kMe, BackpackSlot), theirs = Equip(Bag, kOther, BackpackSlot);
  const core::UniqueId stones = Put(Stones, theirs, {0, 0});
  EXPECT_FALSE(Execute(Add(stones, mine)).Success);
  ExpectSameItems();
  // Nothing else changes between the two attempts, so the owner's death alone opens the backpack.
  world.DeadPlayers = {kOther};
  EXPECT_TRUE(Execute(Add(stones, mine)).Success);
  EXPECT_TRUE(server.Player(kMe).Loadout->ContainsItem(stones));
  ExpectSameItems();
}

}  // namespace items
