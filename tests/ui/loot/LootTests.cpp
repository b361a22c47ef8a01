/*
 * Tests the screen that offers the items of a finished session and moves them into the stash. The
 * fixture puts items into an equipped backpack and lists their ids in the account manager; the
 * tests then open the screen and press its buttons. Moves need a Pass to finish, after which the
 * items are checked in the account and in metaSide.
 */
#include "items/components/StackableComponent.h"
#include "tests/ui/items/ShelterScreenFixture.h"
#include "ui/controllers/MessageBox.h"
#include "ui/loot/MoveItemsToInventoryAfterSessionController.h"

namespace ui {

// The player has brought two items home.
struct LootTest : ShelterItemsTest {
  // The third id belongs to no item. The screen has to skip it, which is why two views are
  // expected and not three.
  LootTest() { accountManager.MoveItemsToInventoryAfterSessionIds = {board.Id(), rubbish.Id(), core::UniqueId::New()}; }
  auto& Open() { return ShelterItemsTest::Open<MoveItemsToInventoryAfterSessionController>("UI/Screens/LootView"); }
  static int CountWaiting(const engine::Component& screen) {
    int count = 0;
    for (const ItemView* view : screen.Object().FindChild("Groups")->FindChild("Loot")->FindAllBelow<ItemView>())
      count += view->Object().IsActiveInHierarchy();
    return count;
  }

  items::Item& backpack = Equip(meta::Backpack, items::EquipmentSlotType::Backpack);
  items::Item& board = Put(meta::Board, backpack, {0, 0});
  items::Item& rubbish = Put(meta::Rubbish, backpack, {1, 0});
};

TEST_F(LootTest, AGroupIsBroughtIntoTheStashAtOnce) {
  auto& screen = Open();
  EXPECT_EQ(CountWaiting(screen), 2);
  ASSERT_TRUE(Press(screen, "TakeAll"));
  Pass();
  EXPECT_EQ(board.Parent(), account.StashItem.get());
  EXPECT_EQ(metaSide.Items.Find(rubbish.Id())->Parent(), metaSide.StashItem.get());
  EXPECT_EQ(CountWaiting(screen), 0);
  app.Key("<Keyboard>/escape", true);
  Pass();
  EXPECT_EQ(closed, 1) << "without waiting items the screen closes at once";
}

TEST_F(LootTest, DoneWaitsForThingsOnTheirWay) {
  auto& screen = Open();
  Press(screen, "TakeAll");
  Press(screen, "Done");
  // The moves have only been started, so the screen stays open until the next Pass completes them.
  EXPECT_EQ(closed, 0);
  Pass();
  EXPECT_EQ(closed, 1) << ShownMessage();
}

TEST_F(LootTest, CoinsJoinThoseInTheStash) {
  items::Item& saved = PutInStash(meta::Coins, {0, 0}, 100);
  // Only the id is kept, because the found stack disappears when it joins the saved one: 100 + 20
  // = 120.
  const core::UniqueId found = Put(meta::Coins, backpack, {2, 0}, 20).Id();
  accountManager.MoveItemsToInventoryAfterSessionIds = {found};
  Press(Open(), "TakeAll");
  Pass();
  EXPECT_FALSE(account.Items.Find(found) || metaSide.Items.Find(found));
  for (const items::Item* stack : {&saved, metaSide.Items.Find(saved.Id())})
    EXPECT_EQ(stack->GetComponent<items::StackableComponent>()->Quantity, 120);
}

TEST_F(LootTest, AGroupThatFitsOnlyInPartStaysWhole) {
  // Puts rubbish into 99 cells and leaves only (0, 0) free, which is too little for the board and
  // the rubbish together.
  for (int32_t i = 0; i < 10; ++i)
    for (int32_t j = 0; j < 10; ++j)
      if (i != 0 || j != 0) PutInStash(meta::Rubbish, {i, j});
  auto& screen = Open();
  Press(screen, "TakeAll");
  Pass();
  EXPECT_NE(ShownMessage(), "");
  EXPECT_EQ(rubbish.Parent(), &backpack) << "the rubbish stays, even though it would fit";
  EXPECT_EQ(metaSide.Items.Find(rubbish.Id())->Parent()->Id(), backpack.Id());
}

TEST_F(LootTest, ItemsMovedMeanwhileAreNotOfferedAgain) {
  auto& screen = Open();
  Press(screen, "Done");
  Pass();
  EXPECT_EQ(closed, 0) << "the player has to confirm first";
  engine::FindInScenes<MessageBox>()->ConfirmButton().Click();
  Pass(1);
  EXPECT_EQ(closed, 1);
  screen.SetVisible(false);

  // The board is moved without the screen, and its id stays in the account manager's list. On the
  // next showing only the rubbish may be left.
  account.StashItem->Container()->AddItem(*backpack.Container()->RemoveItem(board));
  screen.SetVisible(true);
  EXPECT_EQ(CountWaiting(screen), 1);
}

}  // namespace ui
