/*
 * Tests putting items into equipment slots and swapping two items. An operation is run in one of
 * three ways: directly on one side's context, to check that reverting restores the former state;
 * through a processor, so that the other side follows; or straight to the server, past the
 * client's own checks. Results are judged by comparing descriptions of a side before and after, or
 * of both sides with each other.
 */
#include "OperationsFixture.h"
#include "engine/testing/LogCapture.h"
#include "items/events/ItemEvents.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "items/operations/moving/ExchangeItemOperation.h"

namespace items {

namespace {

class EquipItemTest : public OperationsTest {
 protected:
  // Takes the slot as a plain number, so that tests can also name a slot that doesn't exist.
  std::shared_ptr<EquipItemOperation> Equipping(const core::UniqueId& item, int32_t slotIndex, int32_t playerId = kMe) {
    return std::make_shared<EquipItemOperation>(item, server.Player(playerId).Loadout->Id(), slotIndex);
  }

  engine::LogCapture log;
};

}  // namespace

TEST_F(EquipItemTest, MovesOnBothSidesAndBack) {
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot), rifle = Put(Rifle, bag, {1, 1});
  const auto before = client.Describe();
  const auto operation = Equipping(rifle, WeaponSlot);
  // Runs on the client alone, without the server. The second call below must throw, as an
  // operation that has been executed can't be executed again before it is reverted.
  ASSERT_TRUE(operation->ExecuteLocally(client.Context, client.Player(kMe).Connection));
  EXPECT_EQ(client.Player(kMe).Loadout->GetItemFromSlot(WeaponSlot), client.Items.Find(rifle));
  EXPECT_THROW(operation->ExecuteLocally(client.Context, client.Player(kMe).Connection), std::exception);
  EXPECT_TRUE(operation->RevertLocally(client.Context, client.Player(kMe).Connection));
  EXPECT_EQ(client.Describe(), before);

  // A new operation makes the whole trip this time, which also shows that the revert left nothing
  // behind that blocks the slot.
  EXPECT_TRUE(Execute(Equipping(rifle, WeaponSlot)).Success);
  ExpectSameItems();
}

TEST_F(EquipItemTest, RefusalsGiveAnErrorCodeAndChangeNothing) {
  const core::UniqueId crate = PutIntoWorld(Bag), rifle = Put(Rifle, crate, {0, 0}),
                       stones = Put(Stones, crate, {0, 1});
  const core::UniqueId vest = Put(Vest, crate, {1, 1});
  // The rifle makes the weapon slot busy, and the plate makes the vest a second armor although the
  // vest's own slot is empty.
  Equip(Rifle, kMe, WeaponSlot);
  Equip(Plate, kMe, ArmorSlot);
  struct {
    std::shared_ptr<EquipItemOperation> operation;
    ErrorCodes errorCode;
  } const cases[] = {
      {Equipping(rifle, WeaponSlot), ErrorCodes::EquipmentSlotIsBusy},
      {Equipping(stones, ArmorSlot), ErrorCodes::NotCompatibleEquipmentSlot},
      {Equipping(vest, VestSlot), ErrorCodes::TryingToEquipSecondArmor},
      {Equipping(rifle, 100), ErrorCodes::None},
      {Equipping(core::UniqueId::New(), WeaponSlot), ErrorCodes::None},
  };
  const auto before = client.Describe();
  // No case may succeed, so the cases all start from the same state and their order doesn't
  // matter. The number printed on failure is the index of the case.
  for (const auto& c : cases) {
    EXPECT_FALSE(Execute(c.operation).Success) << &c - cases;
    EXPECT_EQ(c.operation->ErrorCode, c.errorCode) << &c - cases;
  }
  EXPECT_EQ(client.Describe(), before);
}

TEST_F(EquipItemTest, ServersTakeNoExceptionsFromClients) {
  const core::UniqueId crate = PutIntoWorld(Bag), stones = Put(Stones, crate, {0, 1});
  const auto operation = Equipping(stones, ArmorSlot);
  // These members would lift checks if the server believed them. The client never runs the
  // operation itself, so stones equipped by the server would show up as a difference between the
  // sides.
  operation->SkipCanExecute = operation->IgnoreBusyCheck = true;
  operation->AccessOverride = ItemSlotAccess::ForEveryone;
  SendToServer(*operation);
  ExpectSameItems();
}

// --- Reloading

TEST_F(EquipItemTest, AWeaponGetsAnotherMagazine) {
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot), rifle = Equip(Rifle, kMe, WeaponSlot);
  const core::UniqueId old = Put(Magazine, rifle, {0, 0}), fresh = Put(Magazine, bag, {2, 3});
  // Makes a new operation for each use, built from the server's objects, as the first one is spent
  // on the revert check.
  const auto reload = [&] {
    return std::make_shared<ExchangeItemOperation>(*server.Items.Find(fresh), *server.Items.Find(rifle)->Container(),
                                                   Cell{0, 0});
  };
  const auto before = server.Describe();
  const auto reverted = reload();
  ASSERT_TRUE(reverted->ExecuteLocally(server.Context, nullptr));
  EXPECT_TRUE(reverted->RevertLocally(server.Context, nullptr));
  EXPECT_EQ(server.Describe(), before);

  EXPECT_TRUE(serverProcessor.Execute(reload(), {}, server.Player(kMe).Connection));
  Pass(1);
  // The two magazines trade places: the fresh one goes into the rifle, and the old one into cell
  // {2, 3} that the fresh one has left.
  EXPECT_EQ(client.Items.Find(fresh)->Parent()->Id(), rifle);
  EXPECT_EQ(client.Items.Find(bag)->Container()->GetItemAt({2, 3}), client.Items.Find(old));
  ExpectSameItems();
}

TEST_F(EquipItemTest, ReplacedItemWithoutRoomIsDroppedInRaidsOnly) {
  const core::UniqueId spare = PutIntoWorld(Rifle), fresh = Put(Magazine, spare, {0, 0});
  const core::UniqueId crate = PutIntoWorld(Bag), stones = Put(Stones, crate, {0, 0});
  // Once dropped, the stones have no parent, and a description finds such items only through this
  // list. Without the entry, they would be missing from both sides and the comparison would not
  // notice them.
  for (TestSide* side : {&client, &server}) side->WorldItems.push_back(stones);
  std::vector<core::UniqueId> spawned;
  server.Events.Subscribe<SpawnItemEventArgs>([&](const auto& e) { spawned.push_back(e.ItemId); }, this);
  // The refusal comes first because it leaves the items in place for the second round. The stones
  // can't go where the magazine was, as that slot of the rifle accepts magazines only.
  for (const bool isBattle : {false, true}) {
    world.IsBattleSession = isBattle;
    const auto exchange = std::make_shared<ExchangeItemOperation>(*server.Items.Find(fresh),
                                                                  *server.Items.Find(crate)->Container(), Cell{0, 0});
    EXPECT_EQ(serverProcessor.Execute(exchange, {}, server.Player(kMe).Connection), isBattle);
    Pass(1);
    ExpectSameItems();
  }
  EXPECT_EQ(spawned, std::vector{stones});
}

}  // namespace items
