/*
 * Checks the grid that shows a container's items and handles drops, taps, searches and sorting.
 * Pointer places are given in cells and turned into screen positions by At; Drop hands them to the
 * grid and lets time pass. PlaceOf reads metaSide, the second copy of the account, so a move
 * counts only once it has arrived there. Tests that need other options bind the same grid again.
 */
#include "ItemsUiFixture.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/GetEquipmentForAccountOperation.h"
#include "items/sorting/ItemsContainerSorter.h"
#include "ui/items/screens/containers/ItemsContainerController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"

namespace ui {

using items::Cell;
using items::ItemSize;

class ItemsContainerTest : public ItemsUiTest {
 protected:
  ItemsContainerTest() {
    // The grid is bound to this selection, so the selection is set up first.
    selection.InitializeFrom([this](const core::UniqueId& id) { return account.Items.Find(id); }, nullptr,
                             {.EnableClickInteraction = true});
    Bind({});
  }
  // Unbinds the grid while the account of the base fixture still exists.
  ~ItemsContainerTest() override { grid.Clear(); }

  void Bind(ItemsContainerController::Options options) {
    grid.InitializeFrom(*account.StashItem->Container(), selection, std::move(options));
  }
  // A pointer at this cell, counted from the upper left.
  engine::PointerEvent At(float column, float row) const {
    const auto& view = *grid.Object().FindBelow<ItemsContainerView>();
    // The difference between the two sizes is one cell plus one gap: cells of 100 with gaps of 10
    // would give 210 - 100 = 110.
    const engine::Vec2 pitch = view.CalculateGridSizeFor(2, 2) - view.CalculateGridSizeFor(1, 1);
    const auto corner = engine::RectTransform::Of(view.Object())->ScreenToLocal({0, 0}, nullptr);
    engine::PointerEvent e;
    // The corner is where the screen's origin lies within the view, so subtracting it turns a
    // place in the view into a screen position. This holds only while the view is neither scaled
    // nor turned. Rows count downwards, hence the minus.
    e.position = engine::Vec2{column * pitch.x, -row * pitch.y} - *corner;
    return e;
  }
  void Drop(items::Item& item, float column, float row) {
    engine::PointerEvent e = At(column, row);
    grid.OnDropItemInContainer(e, item);
    Pass();
  }
  Cell PlaceOf(const items::Item& item) const { return metaSide.StashItem->Container()->GetItemPosition(item); }

  ItemSelectionController& selection = ShowSelection();
  ItemsContainerController& grid = ShowOnScreen<ItemsContainerController>("UI/Items/ItemsContainer");
};

TEST_F(ItemsContainerTest, ItemsAreHeldByTheirMiddle) {
  struct Case {
    meta::TestTemplate item;
    float column, row;  // the pointer's place
    Cell expected;
  };
  PutInStash(meta::Engine, {0, 8});
  // The item's upper left is the pointer less half the item's size, rounded and kept inside the 10
  // x 10 stash. For the 2 x 2 engine, 5.7 - 1 = 4.7 gives 5 and 5.2 - 1 = 4.2 gives 4, while 9.7 -
  // 1 = 8.7 gives 9 and is pushed back to 8. At 2.2 the nearest column is 1, which is taken, so
  // the item moves on to 2.
  for (const Case& c : {Case{meta::Engine, 5.7f, 5.7f, {5, 5}},
                        {meta::Engine, 5.2f, 5.2f, {4, 4}},
                        {meta::Engine, 9.7f, 0.2f, {8, 0}},
                        {meta::Board, 9.5f, 9.5f, {9, 7}},
                        {meta::Board, 9.5f, 4.5f, {9, 3}},
                        {meta::Engine, 2.2f, 9.5f, {2, 8}},  // beside the engine in the stash
                        {meta::Rubbish, 3.2f, 3.9f, {3, 3}}}) {
    const items::ItemPtr item = account.Items.Create(meta::IdOf(c.item));
    Cell position;
    ItemSize size;
    core::UniqueId itemAtCellId;
    const auto highlighting = grid.GetHighlighting(At(c.column, c.row), *item, position, size, itemAtCellId);
    EXPECT_EQ(highlighting, HighlightingView::Highlighting::Available);
    EXPECT_EQ(position, c.expected) << c.column << " " << c.row;
    EXPECT_EQ(size, item->Size());
  }
}

TEST_F(ItemsContainerTest, DropsMoveItems) {
  items::Item& engine = PutInStash(meta::Engine, {0, 0});
  items::Item& backpack = PutInStash(meta::Backpack, {9, 9});
  items::Item& board = PutInStash(meta::Board, {4, 0});
  Drop(engine, 5.7f, 5.7f);
  EXPECT_EQ(PlaceOf(engine), (Cell{5, 5}));
  Drop(engine, 6.2f, 6.2f);
  EXPECT_EQ(PlaceOf(engine), (Cell{5, 5})) << "an item doesn't block itself";
  // This point lies on the backpack, so the engine goes into it and not beside it.
  Drop(engine, 9.5f, 9.5f);
  EXPECT_EQ(engine.Parent(), &backpack);
  // The point lies on the board itself, which must not be reported as a failed combination.
  Drop(board, 4.5f, 1.5f);
  EXPECT_EQ(ShownHint(), "");
  Drop(backpack, 4.5f, 1.5f);
  EXPECT_EQ(ShownHint(), "error-not-combinable-items");
  EXPECT_EQ(PlaceOf(backpack), (Cell{9, 9}));
}

TEST_F(ItemsContainerTest, ItemsAreTurnedWhereTheyOnlyFitSo) {
  // Fills the even rows, except columns 0 to 4 of row 4. Around column 6 the free rows are one
  // cell high, so the 1 x 3 board fits there only lying down.
  for (int32_t row = 0; row < 10; row += 2)
    for (int32_t column = 0; column < 10; ++column)
      if (row != 4 || column > 4) PutInStash(meta::Rubbish, {column, row});
  const items::ItemPtr board = account.Items.Create(meta::IdOf(meta::Board));
  // The other side needs the same item under the same id to be able to move it.
  metaSide.Items.Create(board->Id(), meta::IdOf(meta::Board));
  Drop(*board, 6.5f, 5.5f);
  EXPECT_TRUE(board->IsRotated());
  EXPECT_EQ(PlaceOf(*board), (Cell{6, 5}));
}

TEST_F(ItemsContainerTest, TapsPutTheSelectedItemDown) {
  items::Item& board = PutInStash(meta::Board, {0, 0});
  // Brings the item views up to date now, because one is looked up below before any pass.
  grid.ForceUpdate();
  engine::PointerEvent e = At(7.5f, 4.5f);
  grid.OnClickInContainer(e);
  selection.SetSelected(*grid.View().FindItemView(board.Id()), true);
  grid.OnClickInContainer(e);
  Pass();
  EXPECT_EQ(PlaceOf(board), (Cell{7, 3}));
  EXPECT_FALSE(selection.InteractionItem());
}

TEST_F(ItemsContainerTest, ScreensCanTakeDropsOver) {
  items::Item& board = PutInStash(meta::Board, {0, 0});
  int asked = 0;
  bool isAllowed = false;
  Bind({.AdditionalOnDropHandler = [&](items::IItemsContainer&, const core::UniqueId& itemId, Cell cell, bool rotate,
                                       const std::function<void()>& defaultHandler) {
    ++asked;
    EXPECT_EQ(itemId, board.Id());
    EXPECT_EQ(cell, (Cell{7, 3}));
    EXPECT_FALSE(rotate);
    // The handler decides: without this call the board stays at {0, 0}.
    if (isAllowed) defaultHandler();
    return isAllowed;
  }});
  Drop(board, 7.5f, 4.5f);
  EXPECT_EQ(PlaceOf(board), (Cell{0, 0}));
  isAllowed = true;
  Drop(board, 7.5f, 4.5f);
  EXPECT_EQ(PlaceOf(board), (Cell{7, 3}));
  EXPECT_EQ(asked, 2);
  Bind({.SelfDropBanned = true});
  Drop(board, 1.5f, 1.5f);
  EXPECT_EQ(PlaceOf(board), (Cell{7, 3})) << "items may not be moved within the same stash";
}

TEST_F(ItemsContainerTest, TheGridFollowsItsItems) {
  items::Item& backpack = PutInStash(meta::Backpack, {0, 0});
  items::Item& rifle = PutInStash(meta::Rifle, {5, 5});
  grid.ForceUpdate();
  EXPECT_TRUE(grid.View().FindItemView(rifle.Id()));
  // Moves the rifle without the grid, which has to notice the change by itself.
  processor.Execute(std::make_shared<items::AddItemOperation>(rifle.Id(), backpack.Id()));
  Pass();
  EXPECT_FALSE(grid.View().FindItemView(rifle.Id()));
}

TEST_F(ItemsContainerTest, ItemsAreHiddenUntilSearched) {
  const items::Item& rubbish = PutInStash(meta::Rubbish, {1, 1});
  for (meta::TestAccount* side : {&account, &metaSide}) side->StashItem->Container()->SetInspected(false);
  Bind({});
  EXPECT_FALSE(grid.View().FindItemView(rubbish.Id()));
  // A search behind a refused operation never gets an answer.
  refusal = items::ErrorCodes::None;
  processor.Execute(std::make_shared<items::GetEquipmentForAccountOperationRequest>());
  grid.OnInspect(grid.View());
  Pass();
  refusal.reset();
  // The first search got no answer, and it must not block this second one.
  grid.OnInspect(grid.View());
  Pass();
  EXPECT_TRUE(account.StashItem->Container()->IsInspected());
  EXPECT_TRUE(grid.View().FindItemView(rubbish.Id()));
}

TEST_F(ItemsContainerTest, SortingAnEmptyContainerShowsAMessage) {
  grid.SortContainer(items::SortingData::CreateDefault());
  EXPECT_EQ(ShownMessage(), "error-container-is-empty");
  const items::Item& board = PutInStash(meta::Board, {4, 4});
  grid.SortContainer(items::SortingData::CreateDefault());
  Pass();
  EXPECT_EQ(PlaceOf(board), (Cell{0, 0}));
}

}  // namespace ui
