/*
 * Checks the list that shows a container's items as rows and moves taken items to the player's
 * loadout. The list is bound to the loadout first, as the place where taken items go, and then to
 * the container it shows. A taken row disappears before the other side has answered; a later Pass
 * brings that answer, which may also be a refusal. The tests therefore look at the rows, at the
 * local account and at metaSide.
 */
#include "ItemsUiFixture.h"
#include "items/components/LockComponent.h"
#include "items/components/UsageComponents.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/model/BaseComponent.h"
#include "ui/controllers/ButtonController.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/views/containers/ListItemsContainerController.h"
#include "ui/items/views/item/ItemViewDataAdapter.h"

namespace ui {

struct ItemsListTest : ItemsUiTest {
  ItemsListTest() { list.InitializeFrom(account.Loadout); }
  ~ItemsListTest() override { list.Clear(); }

  void ShowStash() {
    list.InitializeFrom(*account.StashItem->Container(), selection, nullptr, {});
    Pass();
  }
  // Searches active objects only, so rows that are kept but hidden are not counted.
  std::vector<ItemViewDataAdapter*> Rows() const {
    return list.Object().FindAllBelow<ItemViewDataAdapter>(engine::Search::Active);
  }
  // Throws if there is no row, so a test cannot go on without an item to take.
  void TakeFirst() const { Rows().at(0)->Object().FindBelow<ButtonController>()->Click(); }

  items::Item& backpack = Equip(meta::Backpack, items::EquipmentSlotType::Backpack);
  ListItemsContainerController& list = ShowOnScreen<ListItemsContainerController>("UI/Items/ItemsList");
  ItemSelectionController& selection = ShowSelection();
};

TEST_F(ItemsListTest, ListsFollowTheirContainerAndLetItemsBeTaken) {
  const items::Item& board = PutInStash(meta::Board, {0, 0});
  PutInStash(meta::Rubbish, {5, 5});
  ShowStash();
  ASSERT_EQ(Rows().size(), 2u);

  selection.InitializeFrom([this](const core::UniqueId& id) { return account.Items.Find(id); }, nullptr, {});
  selection.SetSelected(*Rows()[0]->Find<ItemView>(), true);
  EXPECT_EQ(selection.InteractionItem(), &board);
  TakeFirst();
  // Checked before any pass: the selection has to end with the click, not with the answer.
  EXPECT_FALSE(selection.InteractionItem()) << "the next tap would move the item on";
  Pass();
  EXPECT_EQ(Rows().size(), 1u);
  EXPECT_TRUE(account.Loadout.ContainsItem(board.Id()));
  EXPECT_TRUE(metaSide.Loadout.ContainsItem(board.Id()));
  PutInStash(meta::Rubbish, {7, 7});
  // The rubbish has just been added and no pass has run, so the list is cleared right after a
  // change.
  list.Clear();
  EXPECT_TRUE(Rows().empty());
}

TEST_F(ItemsListTest, ContainersAreListedThemselvesIfTheyCanBeTaken) {
  items::Item& found = PutInStash(meta::Backpack, {0, 0});
  list.InitializeFrom(*found.Container(), selection, nullptr, {});
  EXPECT_TRUE(Rows().empty());
  // The backpack is empty, so the one row that appears now is the backpack itself.
  found.AddComponent(std::make_unique<items::IsPickableComponent>());
  list.InitializeFrom(*found.Container(), selection, nullptr, {});
  ASSERT_EQ(Rows().size(), 1u);
  EXPECT_EQ(Rows()[0]->Find<ItemView>()->ItemId(), found.Id());
}

TEST_F(ItemsListTest, DissectButtonStaysWhileABodyHidesItems) {
  // The lock hides the contents, so the body shows no rows but still offers the cut.
  backpack.AddComponent(std::make_unique<items::LockComponent>());
  Put(meta::Board, backpack, {0, 0});
  const items::ItemPtr body = items::EquipmentUtils::CreateEquipmentItem(account.Loadout);
  int cuts = 0;
  const auto cut = [&] {
    for (const auto* button : list.Object().FindAllBelow<ButtonController>(engine::Search::Active))
      if (button->Object().Name() == "Dissect") button->Click();
  };
  const auto show = [&] { list.InitializeFrom(*body->Container(), selection, nullptr, [&cuts] { ++cuts; }); };
  show();
  EXPECT_TRUE(Rows().empty());
  cut();
  EXPECT_EQ(cuts, 1);
  backpack.GetComponent<items::LockComponent>()->Break();
  show();
  EXPECT_EQ(Rows().size(), 1u);
  cut();
  EXPECT_EQ(cuts, 1) << "the body has no more closed containers";
}

TEST_F(ItemsListTest, ItemsDroppedOnAListGoIntoItsContainer) {
  items::Item& board = Put(meta::Board, backpack, {0, 0});
  ShowStash();
  engine::PointerEvent e;
  // The event keeps its default position, because the drop is aimed at the list as a whole and not
  // at a cell.
  list.OnDropItem(e, board);
  Pass();
  EXPECT_EQ(metaSide.Items.Find(board.Id())->Parent(), metaSide.StashItem.get());
  EXPECT_EQ(Rows().size(), 1u);
}

// Another player may take an item while this player drags it.
TEST_F(ItemsListTest, DragsEndWithTheirItems) {
  PutInStash(meta::Board, {0, 0});
  ShowStash();
  engine::PointerEvent press;
  const auto cell = Rows().at(0)->Object().FindBelow<ItemView>();
  dragAndDrop.Find<DraggableItemController>()->OnItemBeginDrag(press, *cell, false);
  const engine::SceneObject& dragged = *dragAndDrop.FindChild("DraggedItem");
  EXPECT_TRUE(dragged.IsActiveSelf());
  // Stands in for the other player: the item leaves the stash while the drag is still running.
  TakeFirst();
  Pass();
  EXPECT_FALSE(dragged.IsActiveSelf());
}

TEST_F(ItemsListTest, RefusedItemIsListedAgain) {
  const items::Item& rifle = PutInStash(meta::Rifle, {0, 0});
  // Only the other side knows that the rifle is busy, so the move succeeds here first and is
  // refused later.
  metaSide.Items.Find(rifle.Id())
      ->GetComponent<items::BaseComponent>()
      ->SetParticipateInContinuousOperation(items::ContinuousOperationDto());
  ShowStash();
  TakeFirst();
  // Delivers the events without a pass, so the row is gone before the refusal arrives and brings
  // the rifle back.
  events.Update();
  EXPECT_TRUE(Rows().empty());
  Pass();
  EXPECT_EQ(rifle.Parent(), account.StashItem.get());
  EXPECT_EQ(Rows().size(), 1u);
}

}  // namespace ui
