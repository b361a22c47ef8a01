/*
 * Checks grids of item cells: the way from cells to pixels and back, the layout of pockets, the
 * tinting under a dragged item, and dragging and searching. The fixture is its own view's event
 * handler and source of highlighting, so tests choose the answers and read the calls as text.
 * Positions in At count from the upper left corner, whereas the pointer's Y counts from the
 * bottom. The last test uses the real controllers instead and follows a drag up to the meta side.
 */
#include "ItemsUiFixture.h"
#include "engine/ui/Graphics.h"
#include "items/containers/SplittedItemsContainer.h"
#include "ui/controllers/progress/InteractionProgressController.h"
#include "ui/items/screens/containers/ItemsContainerController.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/views/containers/SplittedItemsContainerView.h"

namespace ui {

// Tests a grid in the upper left corner of the screen, with cells of 66 pixels and gaps of 2 pixels.
struct ContainerGridTest : ItemsUiTest,
                           ItemsContainerView::IEventHandler,
                           ItemsContainerView::IHighlightingDataProvider {
  using Highlighting = ItemsContainerView::Highlighting;

  void OnDropItemInContainer(engine::PointerEvent&, items::Item&) override {}
  bool CanDropItemToContainer(const items::Item&, const ItemsContainerView&) const override { return true; }
  // Each call adds a word, so comparing one string checks both the number and the order of the
  // calls.
  void OnClickInContainer(engine::PointerEvent&) override { heard += "click "; }
  void OnInspect(SplittedItemsContainerView&) override { heard += "inspect "; }

  // Ignores the pointer and the item: the overlay covers two cells from target on, which a test
  // sets before it updates the overlay.
  Highlighting GetHighlighting(const engine::PointerEvent&, items::Item&, items::Cell& position, items::ItemSize& size,
                               core::UniqueId& itemAtCellId) override {
    position = target;
    size = {2, 1};
    itemAtCellId = core::UniqueId::Empty;
    return Highlighting::Available;
  }
  Highlighting GetOutlineHighlightingForItem(items::Item&, const core::UniqueId&, bool&, bool&, bool&) override {
    return Highlighting::Normal;
  }
  // Says that the item fits everywhere, and covers two cells.
  Highlighting GetOutlineHighlightingForCell(items::Item&, items::Cell cell, const ItemsContainerView&,
                                             items::ItemSize& size, items::Cell& position) override {
    // Just the cells (1, 0) and (0, 1) get an outline; Normal leaves the others without a tint.
    position = cell;
    size = {2, 1};
    return cell == items::Cell{1, 0}   ? Highlighting::Available
           : cell == items::Cell{0, 1} ? Highlighting::Action
                                       : Highlighting::Normal;
  }

  // The view is built by its member initializer, so it exists before this body runs.
  ContainerGridTest() { view.EventHandler = this, view.HighlightingDataProvider = this; }

  // The cell must not be null, so its position has to lie in one of the grids.
  ItemView& Fill(ItemView* cell, const items::Item& item, items::Cell position) {
    cell->InitializeFrom(&item, true, true);
    cell->SetVisible(true);
    view.SetItemViewPosition(*cell, position);
    return *cell;
  }
  static engine::Vec2 PlaceOf(const engine::Component& part) {
    return engine::RectTransform::Of(part.Object())->AnchoredPosition();
  }
  // The screen is 1080 pixels high: At(10, 10) becomes the pointer position (10, 1070).
  static engine::PointerEvent At(float x, float y) {
    engine::PointerEvent e;
    e.position = {x, 1080 - y};
    return e;
  }
  // An "x" for each cell in which the given part has another colour than usual.
  std::string Tinted(std::string_view part, std::string_view usual) const {
    std::string cells;
    for (const auto* image : view.Object().FindAllBelow<engine::Image>(engine::Search::Active))
      if (image->Object().Name().starts_with(part)) cells += image->GetColor().ToString() == usual ? '.' : 'x';
    return cells;
  }

  SplittedItemsContainerView& view =
      *engine::Instantiate(app.LoadTemplate("UI/Items/SplittedItemsContainerView"), &uiManager.BaseCanvas().Object())
           ->Find<SplittedItemsContainerView>();
  items::Cell target;
  std::string heard;
};

TEST_F(ContainerGridTest, PartsLieSideBySide) {
  // The second pocket begins at column 3, and its 0.5 moves it half a step further, hence the 3.5
  // in the positions below.
  const std::vector<items::SplittedContainerData> pockets = {{{3, 2}, {0, 0}}, {{2, 4}, {3, 0}, 0.5f}};
  items::SplittedItemsContainer vest(nullptr, pockets);
  const items::ItemPtr board = account.Items.Create(meta::IdOf(meta::Board));  // takes 1 x 3 cells
  ASSERT_TRUE(vest.AddItem(*board, {4, 1}));
  view.Initialize(vest, false);

  ItemView& cell = Fill(view.AddItemView({4, 1}), *board, {4, 1});
  // The position is the item's centre. In its pocket the board begins at cell (1, 1), 68 pixels in
  // each direction. It is 66 pixels wide and 3 x 66 + 2 x 2 = 202 high, so half of that is added.
  // Y is negative because it grows upwards.
  EXPECT_EQ(PlaceOf(cell), engine::Vec2(68 + 33, -68 - 101));
  const auto grids = view.Object().FindAllBelow<ItemsContainerView>();
  ASSERT_EQ(grids.size(), 2u);
  EXPECT_EQ(PlaceOf(*grids[1]), engine::Vec2(3.5f * 78 + 6, -6));  // inside of the pocket's border
  // The second pocket has 2 x 66 + 2 = 134 pixels of cells across and 4 x 66 + 3 x 2 = 270 down.
  // The 12 are its borders, 6 on each side.
  EXPECT_EQ(view.VisualGridSize(), engine::Vec2(3.5f * 78 + 134 + 12, 270 + 12));

  items::Cell local;
  // The second grid begins at 3.5 x 78 + 6 = 279. Another 70 pixels pass the first step of 68, so
  // the local column is 1 and the column in the whole vest 3 + 1 = 4.
  EXPECT_EQ(view.ConvertToCellPosition(At(279 + 70, 6 + 70), local), items::Cell(4, 1));
  EXPECT_EQ(local, items::Cell(1, 1));
  EXPECT_EQ(view.ConvertToCellPosition(At(240, 30), local), items::Cell::None);  // between the pockets
  EXPECT_EQ(view.AddItemView({0, 2}), nullptr);                                  // below the first pocket

  // In the other pocket the item gets a new view.
  ItemView* moved = view.UpdateItemView(cell, {1, 0});
  EXPECT_EQ(moved->Parent()->Parent(), &grids[0]->Object());
  // The new view isn't filled yet, so the board can't be found by its id. A caller has to fill the
  // view that UpdateItemView returns.
  EXPECT_EQ(view.FindItemView(board->Id()), nullptr);
}

TEST_F(ContainerGridTest, KeepsTheCellsOfRemainingItems) {
  items::IItemsContainer& stash = *account.StashItem->Container();  // has 10 x 10 cells
  const items::Item& board = PutInStash(meta::Board, {0, 1});
  items::Item& engine = PutInStash(meta::Engine, {2, 0});
  view.Initialize(stash, true);
  // The flag true cuts off the rows that are not in use. The board covers rows 1 to 3, so 4 of 10
  // rows remain; all 10 columns stay, 10 x 68 - 2 = 678.
  EXPECT_EQ(view.VisualGridSize(), engine::Vec2(678, 4 * 68 - 2));  // the board reaches the lowest row
  const ItemView& boardCell = Fill(view.AddItemView({0, 1}), board, {0, 1});
  Fill(view.AddItemView({2, 0}), engine, {2, 0});

  stash.RemoveItem(engine);
  view.Initialize(stash, true);
  // Compares addresses: initializing again has to keep the view of an item that is still there,
  // and drop the engine's.
  EXPECT_EQ(view.FindItemView(board.Id()), &boardCell);
  EXPECT_EQ(view.FindItemView(engine.Id()), nullptr);
}

// Another player may take an item while this player drags it.
TEST_F(ContainerGridTest, DragsEndWithTheirItems) {
  items::IItemsContainer& stash = *account.StashItem->Container();
  items::Item& board = PutInStash(meta::Board, {0, 0});
  view.Initialize(stash, false);
  ItemView& cell = Fill(view.AddItemView({0, 0}), board, {0, 0});
  // The drag is begun by a direct call below and not by a touch, so the cell has to be connected
  // to the controller by hand.
  cell.EventsHandler = dragAndDrop.Find<DraggableItemController>();
  engine::PointerEvent press = At(10, 10);
  cell.EventsHandler->OnItemBeginDrag(press, cell, false);
  const engine::SceneObject& dragged = *dragAndDrop.FindChild("DraggedItem");
  EXPECT_TRUE(dragged.IsActiveSelf());

  stash.RemoveItem(board);
  // The view learns of the removal here, and has to end the drag of an item that is gone.
  view.Initialize(stash, false);
  EXPECT_FALSE(dragged.IsActiveSelf());
}

TEST_F(ContainerGridTest, FindsTheNearestCorner) {
  view.Initialize(*account.StashItem->Container(), false);
  const ItemsContainerView& grid = *view.TryGetItemsContainer(At(1, 1));
  using Corner = ItemsContainerView::CellCorner;
  // The middle of a cell is at 33 pixels, so 10 is nearer to its left or upper edge and 50 to its
  // right or lower one.
  EXPECT_EQ(grid.GetPointerNearestAnchor(At(68 + 10, 10)), Corner::TopLeft);
  EXPECT_EQ(grid.GetPointerNearestAnchor(At(68 + 50, 10)), Corner::TopRight);
  EXPECT_EQ(grid.GetPointerNearestAnchor(At(68 + 50, 68 + 50)), Corner::BottomRight);
  EXPECT_EQ(grid.GetPointerNearestAnchor(At(10, 68 + 50)), Corner::BottomLeft);
  // Two pixels left of the grid are column -1. Rounding towards zero would give column 0 and so a
  // cell that isn't under the pointer. The grid converts positions outside of it too;
  // TryGetItemsContainer is what rejects them.
  EXPECT_EQ(grid.ConvertToCellPosition(At(-2, 0)).I, -1);
  EXPECT_EQ(view.TryGetItemsContainer(At(-2, 0)), nullptr);
}

TEST_F(ContainerGridTest, ShowsWhereADraggedItemFits) {
  items::ItemsContainer pouch(nullptr, 3, 2);
  items::Item& item = PutInStash(meta::Board, {0, 0});
  view.Initialize(pouch, false);
  ItemsContainerView& grid = *view.TryGetItemsContainer(At(1, 1));

  grid.UpdateOutlineHighlighters(item);
  // The cells are listed row by row, three to a row. The outline from (1, 0) covers the last two
  // of the first row, the one from (0, 1) the first two of the second.
  EXPECT_EQ(Tinted("Outline", "#00000000"), ".xxxx.");
  grid.DisableOutlineHighlighters();
  EXPECT_EQ(Tinted("Outline", "#00000000"), "......");

  target = {0, 0};
  grid.UpdateOverlayHighlighters(At(0, 0), item);
  EXPECT_EQ(Tinted("Cell_", "#121921FF"), "xx....");
  target = {2, 1};  // half of the item is outside
  grid.UpdateOverlayHighlighters(At(0, 0), item);
  // Of the columns 2 and 3 just column 2 exists, so one cell is tinted. The two cells from the
  // update before have to be plain again.
  EXPECT_EQ(Tinted("Cell_", "#121921FF"), ".....x");
  grid.DisableOverlayHighlighters();
  EXPECT_EQ(Tinted("Cell_", "#121921FF"), "......");
}

TEST_F(ContainerGridTest, HasToBeSearchedFirst) {
  view.Initialize(*account.StashItem->Container(), false);
  // Press and release get frames of their own. The point is 100 pixels from the left and from the
  // top, inside of cell (1, 1).
  const auto tap = [this] {
    Pass();
    app.Touch(0).Down(100, 980);
    Pass();
    app.Touch(0).Up();
    Pass();
  };
  view.SetInspectViewVisible(true);
  EXPECT_FALSE(view.InteractionProgressController()->IsVisible());
  tap();
  EXPECT_TRUE(view.InteractionProgressController()->IsVisible());
  view.SetInspectViewVisible(false);
  tap();
  // The same tap is heard as a search while the inspect view is visible, and as a click after it
  // is hidden; it never counts as both.
  EXPECT_EQ(heard, "inspect click ");
}

// Covers the whole way from the press on a cell to the meta side's answer.
TEST_F(ItemsUiTest, ItemsGoWhereTheyAreDragged) {
  const items::Item& board = PutInStash(meta::Board, {0, 0});  // takes 1 x 3 cells
  // The selection gets a bare template with a view and its controller, as this test doesn't look
  // at it.
  app.Assets().AddFile("Selection", R"({"format": 1, "objects": [{"name": "Selection", "components": [
      {"type": "BaseView", "id": "view"}, {"type": "ItemSelectionController", "_view": {"ref": "view"}}]}]})");
  auto& selection = ShowOnScreen<ItemSelectionController>("Selection");
  selection.InitializeFrom([this](const core::UniqueId& id) { return account.Items.Find(id); }, nullptr, {});
  auto& stash = ShowOnScreen<ItemsContainerController>("UI/Items/ItemsContainer");
  stash.InitializeFrom(*account.StashItem->Container(), selection, {});

  Pass();
  app.Touch(0).Down(34, 1080 - 34);
  Pass(0.3);
  // The finger goes from the middle of cell (0, 0) to the middle of cell (5, 5). The board lands
  // in rows 4 to 6, with its middle cell under the finger, hence row 4 below.
  app.Touch(0).Move(5 * 68 + 34, 1080 - 5 * 68 - 34);
  Pass();
  app.Touch(0).Up();
  Pass();
  // The meta side has its own stash and items, so the board is looked up there by its id. This
  // shows that the move has arrived and isn't just drawn.
  EXPECT_EQ(metaSide.StashItem->Container()->GetItemPosition(*metaSide.Items.Find(board.Id())), items::Cell(5, 4));
  stash.Clear();
}

}  // namespace ui
