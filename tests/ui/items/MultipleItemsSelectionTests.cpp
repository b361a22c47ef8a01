/*
 * Tests the dialog in which a player chooses items until a required amount is reached. Tests fill
 * it with items and a count, or let it find the items for a list of resources. Taps go directly to
 * the click handler, and the ids that the dialog confirms end up in one field, which the tests
 * compare. The last test uses the dialog only for its grid and taps through a
 * MultiSelectionController instead.
 */
#include "ItemsUiFixture.h"
#include "engine/ui/Label.h"
#include "items/components/StackableComponent.h"
#include "ui/items/screens/dragging/MultiSelectionController.h"
#include "ui/items/screens/dragging/MultipleItemsSelectionController.h"
#include "ui/items/views/containers/ItemsContainerView.h"

namespace ui {

struct MultipleItemsSelectionTest : ItemsUiTest {
  using Selection = MultipleItemsSelectionController::Selection;
  using Ids = MultipleItemsSelectionController::ItemIds;

  MultipleItemsSelectionTest() {
    picker.InjectFrom(*services);
    // Serves the tests that call InitializeFrom. PickResources gets a callback of its own, which
    // writes to the same field.
    picker.SetOnConfirmClick([this](const Ids& ids) { confirmed = ids; });
  }
  // The item must have a view in the grid. The call doesn't depend on whether the dialog is open.
  void Tap(const items::Item& item) {
    engine::PointerEvent e;
    bool playSound = false;
    picker.OnItemClick(e, *grid.FindItemView(item.Id()), false, playSound);
  }
  void Confirm() {
    for (ButtonController* button : picker.Object().FindAllBelow<ButtonController>())
      if (button->Object().Name() == "Confirm") button->Click();
  }
  Ids Confirmed() {
    Confirm();
    // Empties the field as well, so a refused confirmation gives no ids instead of those from the
    // time before.
    return std::exchange(confirmed, {});
  }

  MultipleItemsSelectionController& picker =
      *engine::Instantiate(app.LoadTemplate("UI/Items/MultipleItemsSelection"), &uiManager.BaseCanvas().Object())
           ->Find<MultipleItemsSelectionController>();
  ItemsContainerView& grid = *picker.Object().FindBelow<ItemsContainerView>();
  Ids confirmed;
};

TEST_F(MultipleItemsSelectionTest, AnItemTooManyTakesThePlaceOfAnother) {
  std::vector<items::ItemPtr> chips;
  // Fills the stash row by row, ten to a row: chip 11 lies at {1, 1}. The grid of the dialog
  // arranges the twelve anew, as 4 x 3.
  for (int32_t i = 0; i < 12; ++i) chips.push_back(PutInStash(meta::Chip, {i % 10, i / 10}).shared_from_this());
  const auto id = [&](size_t index) { return chips[index]->Id(); };
  picker.InitializeFrom(chips, 2, Selection::AllowOnlyFull, {});
  picker.SetVisible(true);
  EXPECT_EQ(grid.ContainerWidth(), 4);
  EXPECT_EQ(grid.ContainerHeight(), 3);

  Tap(*chips[0]);
  // One chip of two isn't enough with AllowOnlyFull, so nothing is confirmed and a message
  // appears.
  EXPECT_EQ(Confirmed(), Ids());
  EXPECT_NE(ShownMessage(), "");
  Tap(*chips[1]);
  Tap(*chips[2]);
  // The third tap pushes out the chip chosen last, not the first one, so 0 and 2 remain.
  EXPECT_EQ(Confirmed(), (Ids{id(0), id(2)}));
  EXPECT_FALSE(grid.FindItemView(id(1))->IsSelected());

  // The first tap replaces all proposed items.
  picker.SetPreselectedItems(Ids{id(3), id(4), id(5)});
  // Three are proposed for two places, and the surplus one is dropped.
  EXPECT_EQ(Confirmed(), (Ids{id(3), id(4)}));
  Tap(*chips[6]);
  Tap(*chips[7]);
  EXPECT_EQ(Confirmed(), (Ids{id(6), id(7)}));
}

TEST_F(MultipleItemsSelectionTest, ProposesItemsThatCoverTheResources) {
  items::Item& rations = PutInStash(meta::Ration, {0, 0}, 10);
  items::Item& filled = PutInStash(meta::Backpack, {1, 0});
  items::Item& empty = PutInStash(meta::Backpack, {2, 0});
  items::Item& board = PutInStash(meta::Board, {3, 0});
  Put(meta::Chip, filled, {0, 0});
  const std::vector<items::ItemAsResource> resources = {{meta::IdOf(meta::Ration), 5}, {meta::IdOf(meta::Backpack), 1}};
  picker.PickResources(std::vector{&rations, &filled, &empty, &board}, resources, Selection::AllowOnlyFull,
                       [this](const Ids& ids) { confirmed = ids; });
  EXPECT_TRUE(picker.IsVisible());
  EXPECT_EQ(grid.FindItemView(board.Id()), nullptr);

  // A stack of 10 covers the 5 rations. The empty backpack is proposed although the filled one
  // comes first in the list. The board is no resource here and has no view.
  EXPECT_EQ(Confirmed(), (Ids{rations.Id(), empty.Id()}));
  EXPECT_FALSE(picker.IsVisible());

  Tap(filled);  // the backpack's contents would be lost
  EXPECT_EQ(ShownMessage(), "SELECT_CONTAINER_WITH_ITEMS");
  EXPECT_FALSE(grid.FindItemView(filled.Id())->IsSelected());
}

TEST_F(MultipleItemsSelectionTest, OpensOnlyIfThereIsAChoice) {
  items::Item& rations = PutInStash(meta::Ration, {0, 0}, 10);
  items::Item& others = PutInStash(meta::Ration, {1, 0}, 10);
  const auto pick = [this](const std::vector<items::Item*>& items, int32_t count) {
    // Cleared so that ids from the previous call can't pass for an answer to this one.
    confirmed.clear();
    picker.SetVisible(false);
    picker.PickResources(items, std::vector<items::ItemAsResource>{{meta::IdOf(meta::Ration), count}},
                         Selection::AllowOnlyFull, [this](const Ids& ids) { confirmed = ids; });
    return picker.IsVisible();
  };
  // A single stack leaves nothing to choose, so the callback gets it at once and the dialog stays
  // closed. With two stacks it opens and confirms nothing by itself.
  EXPECT_FALSE(pick({&rations}, 5));
  EXPECT_EQ(confirmed, Ids{rations.Id()});
  EXPECT_TRUE(pick({&rations, &others}, 5));
  EXPECT_EQ(confirmed, Ids());

  const auto shownCounts = [&] {
    std::string counts;
    for (const items::Item* item : {&rations, &others})
      counts += grid.FindItemView(item->Id())->Object().FindChild("Quantity")->Find<engine::Label>()->Text() + " ";
    return counts;
  };
  EXPECT_EQ(shownCounts(), "5 10 ") << "a chosen stack shows how many of it are taken";
  Tap(others);
  // The tap moves the choice to the other stack: the first shows all its 10 again, the second the
  // 5 that would be taken.
  EXPECT_EQ(shownCounts(), "10 5 ");
}

TEST_F(MultipleItemsSelectionTest, AsksBeforeItTakesWhatTheCharacterHasOn) {
  items::Item& worn = Equip(meta::Backpack, items::EquipmentSlotType::Backpack);
  items::Item& packed = Put(meta::Ration, worn, {0, 0});
  items::Item& stored = PutInStash(meta::Backpack, {0, 0});
  const auto open = [this](items::Item& item) {
    picker.SetVisible(false);
    picker.InitializeFrom({item.shared_from_this()}, 1, Selection::AllowPartial, {});
    picker.SetPreselectedItems(Ids{item.Id()});
    // Comes after the proposal and before Open, which decides by these marks whether to ask or to
    // confirm at once.
    picker.MarkWornItems(account.Loadout);
    picker.Open();
    return std::pair(picker.IsVisible(), std::exchange(confirmed, {}));
  };
  EXPECT_EQ(open(worn), std::pair(true, Ids()));
  // The ration isn't worn itself but lies in the worn backpack, and that counts too.
  EXPECT_EQ(open(packed), std::pair(true, Ids()));
  EXPECT_EQ(open(stored), std::pair(false, Ids{stored.Id()}));
}

TEST_F(MultipleItemsSelectionTest, ANewProposalCountsFromNothing) {
  items::Item& rations = PutInStash(meta::Ration, {0, 0}, 10);
  picker.InitializeFrom({rations.shared_from_this()}, 5, Selection::AllowOnlyFull, {});
  picker.SetVisible(true);
  Tap(rations);
  EXPECT_EQ(Confirmed(), Ids{rations.Id()});
  // Changes the client's copy only. The new proposal has to forget the 10 counted before; the tap
  // then finds 2 of the 5 required.
  rations.GetComponent<items::StackableComponent>()->Quantity = 2;  // a part is eaten in the meantime
  picker.SetPreselectedItems({});
  Tap(rations);
  EXPECT_EQ(Confirmed(), Ids()) << "two rations aren't enough";
}

TEST_F(MultipleItemsSelectionTest, CountsTickedItems) {
  Property<items::ItemPtr> selectedItem;
  Property<int32_t> quantity;
  MultiSelectionController selection(account.Items, selectedItem, quantity);
  items::Item& rations = PutInStash(meta::Ration, {0, 0}, 7);
  items::Item& board = PutInStash(meta::Board, {1, 0});
  // Only fills the grid with views. The choice is kept by the controller above, which reports
  // through the two properties.
  picker.InitializeFrom({rations.shared_from_this(), board.shared_from_this()}, 1, Selection::AllowPartial, {});
  const auto tap = [&](const items::Item& item) {
    engine::PointerEvent e;
    bool playSound = false;
    selection.OnItemClick(e, *grid.FindItemView(item.Id()), false, playSound);
  };
  tap(rations);
  tap(board);
  EXPECT_EQ(selectedItem.Value().get(), &rations);
  // Adds up quantities, not items: 7 rations and 1 board. Without the rations 1 is left, and
  // without the board no item and zero.
  EXPECT_EQ(quantity.Value(), 8);
  tap(rations);
  EXPECT_EQ(selectedItem.Value().get(), &board) << "the first remaining item gives the name";
  EXPECT_EQ(quantity.Value(), 1);
  tap(board);
  EXPECT_EQ(selectedItem.Value(), nullptr);
  EXPECT_EQ(quantity.Value(), 0);
}

}  // namespace ui
