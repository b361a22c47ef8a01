/*
 * Checks on the client's items alone that a removed item can be put back exactly, and that a
 * remembered place is left alone once it no longer matches.
 */
#include "OperationsFixture.h"
#include "engine/testing/LogCapture.h"
#include "items/operations/moving/RemoveFromParentOperation.h"

namespace items {

TEST_F(OperationsTest, AnItemReturnsToWhereItWas) {
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot);
  const core::UniqueId plank = Put(Plank, bag, {1, 2});
  const core::UniqueId orphan = PutIntoWorld(Stones);
  const auto before = client.Describe();
  // An equipped item, an item inside it and an item with no parent, for which both steps must
  // still succeed.
  for (const core::UniqueId& id : {bag, plank, orphan}) {
    RemoveFromParentOperation operation(id);
    // The second round reuses the operation, so a revert must leave it ready to execute again.
    for (int i = 0; i < 2; ++i) {
      EXPECT_TRUE(operation.ExecuteLocally(client.Context, nullptr));
      EXPECT_FALSE(client.Items.Find(id)->HasParent());
      EXPECT_FALSE(client.Player(kMe).Loadout->ContainsItem(id));
      // The revert must undo this turn too, not just restore the place.
      client.Items.Find(id)->SetRotated(true);
      EXPECT_TRUE(operation.RevertLocally(client.Context, nullptr));
      EXPECT_EQ(client.Describe(), before);
    }
  }
}

TEST_F(OperationsTest, APlaceThatHasChangedIsLeftAlone) {
  engine::LogCapture log;
  const core::UniqueId bag = PutIntoWorld(Bag), otherBag = PutIntoWorld(Bag);
  Item& plank = *client.Items.Find(Put(Plank, bag, {0, 0}));
  const ParentCache place(plank, client.Context, ItemSlotAccess::ForEveryone);
  ErrorCodes errorCode{};
  ASSERT_TRUE(place.RemoveFromParent(client.Context, errorCode));
  ASSERT_TRUE(client.Items.Find(otherBag)->Container()->AddItem(plank, {0, 0}));
  // The cell is again {0, 0}, but in otherBag, so the removal must refuse.
  EXPECT_FALSE(place.RemoveFromParent(client.Context, errorCode));
  EXPECT_EQ(plank.Parent()->Id(), otherBag);

  ASSERT_TRUE(client.Items.Find(otherBag)->Container()->RemoveItem(plank));
  Item& stones = *client.Items.Find(PutIntoWorld(Stones));
  // The 1 x 2 plank at {0, 0} also needs {0, 1}, so the stones block its return.
  ASSERT_TRUE(client.Items.Find(bag)->Container()->AddItem(stones, {0, 1}));
  EXPECT_FALSE(place.RestoreParent(client.Context));
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't add item in position"), 1) << log.Text();
}

}  // namespace items
