/*
 * Checks how body parts are installed and uninstalled between raids, and where the replaced parts
 * and displaced items go. The fixture keeps the stash nearly full, so that each test decides which
 * cells are free. Installing runs the operation separately on the client and on the server, while
 * uninstalling sends a request to the server and applies its response on the client. After both,
 * the two sides must have the same items.
 */
#include "OperationsFixture.h"
#include "engine/testing/LogCapture.h"
#include "items/components/ConditionComponent.h"
#include "items/operations/body/InstallBodyPartItemOperation.h"
#include "items/operations/body/UninstallBodyPartItemOperation.h"

namespace items {

namespace {

// Between raids. The player has the default torso, and the stash has a free column.
class BodyPartTest : public OperationsTest {
 protected:
  BodyPartTest() {
    world.IsBattleSession = false;
    // The stash and the torso are members with initializers, so they exist before this body uses
    // them.
    for (TestSide* side : {&client, &server}) {
      side->Player(kMe).CharacterTemplateId = IdOf(Character);
      side->Player(kMe).Inventory = side->Items.Find(stash);
    }
    for (int32_t row = 0; row < 6; ++row)
      for (int32_t column = 1; column < 4; ++column) Put(Stones, stash, {column, row});
  }

  // A listed row is left alone, whether it is empty or holds a part. If parts lie in all listed
  // rows, the stash is completely full after the call.
  void FillStashBut(std::initializer_list<int32_t> freeRows) {
    for (int32_t row = 0; row < 6; ++row)
      if (std::ranges::find(freeRows, row) == freeRows.end()) Put(Stones, stash, {0, row});
  }

  std::shared_ptr<InstallBodyPartItemOperation> Installing(const core::UniqueId& part, int32_t slotIndex = TorsoSlot) {
    return std::make_shared<InstallBodyPartItemOperation>(part, client.Player(kMe).Loadout->Id(), slotIndex);
  }
  // Installs a part on the client, reverts that, and then installs it on both sides.
  void Install(const core::UniqueId& part) {
    const auto before = client.Describe();
    const auto operation = Installing(part);
    ASSERT_TRUE(operation->ExecuteLocally(client.Context, me));
    // The revert has to restore the exact state from before, since the same operation is then
    // executed a second time.
    EXPECT_TRUE(operation->RevertLocally(client.Context, me));
    EXPECT_EQ(client.Describe(), before);
    EXPECT_TRUE(operation->ExecuteLocally(client.Context, me));
    // The server gets a fresh operation, because the first one already carries the state of its
    // run on the client.
    EXPECT_FALSE(IsRefusal(Installing(part)->ExecuteAuthoritative(server.Context, me).get()));
    ExpectSameItems();
    EXPECT_EQ(InSlot(TorsoSlot), client.Items.Find(part));
  }
  ItemOperationPtr Uninstall(UninstallBodyPartItemOperationRequest request) {
    // The client's prediction must agree with the server's check, for accepted requests as well as
    // for refused ones.
    EXPECT_EQ(request.ExecuteLocally(client.Context, me), request.CanExecute(server.Context, me));
    ItemOperationPtr response = request.ExecuteAuthoritative(server.Context, me);
    // A refusal is also a response that the client executes, and this must succeed and leave both
    // sides equal.
    EXPECT_TRUE(response->ExecuteLocally(client.Context, me));
    ExpectSameItems();
    return response;
  }
  Item* InSlot(TestSlot slot) const { return client.Player(kMe).Loadout->GetItemFromSlot(slot); }

  engine::LogCapture log;
  const core::ConnectionIdPtr me = client.Player(kMe).Connection;
  const core::UniqueId stash = PutIntoWorld(Bag);
  const core::UniqueId plainTorso = Equip(PlainTorso, kMe, TorsoSlot);
};

}  // namespace

TEST_F(BodyPartTest, NewPartsReplaceOldOnes) {
  const core::UniqueId steel = Put(SteelTorso, stash, {0, 1}), other = Put(SteelTorso, stash, {0, 4});
  FillStashBut({1, 4});
  // The stash is full, but the default torso needs no place in it, because it is removed instead
  // of being stored.
  Install(steel);
  EXPECT_FALSE(client.Items.Has(plainTorso));
  // The cell {0, 1} is free since the first installation. The steel torso must nevertheless go to
  // {0, 4}, the cell that its replacement comes from.
  Install(other);
  EXPECT_EQ(client.Items.Find(stash)->Container()->GetItemAt({0, 4}), client.Items.Find(steel));
}

TEST_F(BodyPartTest, NewPartsPushOutItemsOfTheSlotsThatTheyLock) {
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot), heavy = Put(HeavyTorso, stash, {0, 2});
  // The heavy torso itself lies in row 2, so there is no free cell until it is installed.
  FillStashBut({2});
  Install(heavy);  // the backpack now lies in the old place of the new torso
  EXPECT_EQ(client.Items.Find(bag)->Parent(), client.Items.Find(stash));
}

TEST_F(BodyPartTest, ItemsStayInSlotsThatWereLockedBefore) {
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot), heavy = Put(HeavyTorso, stash, {0, 2});
  Equip(Vest, kMe, VestSlot);  // the vest locks the backpack's slot already
  Install(heavy);
  // The stash has free cells here, so the backpack doesn't stay in its slot merely for lack of
  // room.
  EXPECT_FALSE(IsRefusal(Uninstall({heavy, stash, {0, 3}}).get()));
  EXPECT_EQ(InSlot(BackpackSlot), client.Items.Find(bag));
}

TEST_F(BodyPartTest, UnfitPartsAreRefused) {
  const core::UniqueId steel = Put(SteelTorso, stash, {0, 0}), heavy = Put(HeavyTorso, stash, {0, 1});
  const core::UniqueId broken = Put(SteelTorso, stash, {0, 2}), stones = Put(Stones, stash, {0, 3});
  // Unlike the default torso, a steel torso needs a place in the stash when it is replaced. The
  // last case relies on that.
  Install(steel);
  Equip(Bag, kMe, BackpackSlot);
  // Rows 1 to 3 hold the three candidates, so an installation can use just the cell that the new
  // part leaves. The heavy torso would need two, one for the steel torso and one for the backpack.
  FillStashBut({1, 2, 3});
  for (TestSide* side : {&client, &server}) {
    side->Items.Find(broken)->AddComponent(std::make_unique<ConditionComponent>());
    // A condition of 0 makes the part broken on both sides, so that client and server refuse it
    // for the same reason.
    side->Items.Find(broken)->GetComponent<ConditionComponent>()->SetValue(0);
  }
  const auto before = client.Describe();
  struct {
    std::shared_ptr<InstallBodyPartItemOperation> operation;
    ErrorCodes errorCode;
  } const cases[] = {
      {Installing(stones), ErrorCodes::NotCompatibleEquipmentSlot},
      {Installing(broken), ErrorCodes::BodyPartIsBroken},
      {Installing(heavy, BackpackSlot), ErrorCodes::None},
      {Installing(heavy, 100), ErrorCodes::None},
      // The stash has room for the old torso, but not for the backpack, too.
      {Installing(heavy), ErrorCodes::NotEnoughSpace},
  };
  for (const auto& c : cases) {
    EXPECT_FALSE(c.operation->ExecuteLocally(client.Context, me)) << &c - cases;
    EXPECT_EQ(c.operation->ErrorCode, c.errorCode) << &c - cases;
    // The server has to refuse by its own check and can't rely on the client having done so.
    EXPECT_TRUE(IsRefusal(c.operation->ExecuteAuthoritative(server.Context, me).get())) << &c - cases;
  }
  EXPECT_EQ(client.Describe(), before);
  ExpectSameItems();
}

TEST_F(BodyPartTest, RemovedPartsAreReplacedByDefaultOnes) {
  const core::UniqueId steel = Put(SteelTorso, stash, {0, 0});
  // A default part can't be taken off, even though the stash has free cells.
  EXPECT_TRUE(IsRefusal(Uninstall({plainTorso, stash}).get()));
  Install(steel);
  const core::UniqueId weapon = Equip(Stones, kMe, WeaponSlot);  // only the steel torso has room for a weapon
  // The constructor has put stones into {1, 1}, so the torso can't go there. The free cells
  // elsewhere don't help, as the request names its place.
  const ItemOperationPtr refusal = Uninstall({steel, stash, {1, 1}});
  EXPECT_TRUE(IsRefusal(refusal.get()));
  EXPECT_EQ(refusal->ErrorCode, ErrorCodes::NotEnoughSpace);
  // Moves from the setup are processed first, so that they don't count for the uninstallation
  // below.
  client.Events.ProcessEvents(0);
  const int moves = client.ConfirmedMoves;
  EXPECT_FALSE(IsRefusal(Uninstall({steel, stash, {0, 3}}).get()));
  client.Events.ProcessEvents(0);
  // The weapon goes to the stash as well, but a single move is confirmed.
  EXPECT_EQ(client.ConfirmedMoves, moves + 1);
  // The template is compared and not the id, because the installation of the steel torso has
  // removed the first plain torso.
  EXPECT_EQ(InSlot(TorsoSlot)->TemplateId(), IdOf(PlainTorso));
  EXPECT_EQ(client.Items.Find(weapon)->Parent(), client.Items.Find(stash));
  EXPECT_EQ(client.Items.Find(stash)->Container()->GetItemAt({0, 3}), client.Items.Find(steel));
}

}  // namespace items
