/*
 * Checks how item views and their helpers draw and react: labels, sizes, touch and mouse gestures,
 * flights, grid geometry and icon proportions. For the gestures the fixture makes itself the
 * view's event handler and appends a word for each event it reports, so one string proves both the
 * events and their order. Input is scripted first, and a Pass then lets the view react before the
 * string is read.
 */
#include "ItemsUiFixture.h"
#include "engine/ui/Label.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/components/MagazineComponent.h"
#include "ui/framework/layout/ImageRotation.h"
#include "ui/items/views/containers/VisualGridView.h"
#include "ui/items/views/interactions/DropItemViewAnimation.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

struct ItemViewTest : ItemsUiTest, ItemView::IEventsHandler, ItemView::IClickEventsHandler {
  void OnItemBeginDrag(engine::PointerEvent&, ItemView&, bool) override { heard += "begin "; }
  void OnItemDrag(engine::PointerEvent&, ItemView&, bool) override { heard += "drag "; }
  void OnItemEndDrag(engine::PointerEvent&, ItemView&) override { heard += "end "; }
  void OnDisabled(ItemView&) override { heard += "disabled "; }
  void OnItemClick(engine::PointerEvent&, ItemView&, bool, bool&) override { heard += "click "; }
  void ResetClick(engine::PointerEvent&, ItemView&) override {}

  std::string QuantityOf(const items::Item& item) {
    view.InitializeFrom(&item, true, true);
    const auto* label = view.Object().FindChild("Quantity")->Find<engine::Label>();
    // A disabled label counts as an empty one, whatever text it may still hold.
    return label->IsEnabled() ? label->Text() : "";
  }

  ItemView& view = ShowOnScreen<ItemView>("UI/Items/ItemView");
  std::string heard;
};

TEST_F(ItemViewTest, NumbersShowQuantitiesAndCartridges) {
  EXPECT_EQ(QuantityOf(PutInStash(meta::Board, {0, 0})), "");
  EXPECT_EQ(QuantityOf(PutInStash(meta::Heirloom, {1, 0}, 7)), "7");

  items::Item& magazine = PutInStash(meta::Magazine, {2, 0});
  auto& cartridges = *magazine.GetComponent<items::MagazineComponent>();
  items::Item& stack = PutInStash(meta::Cartridges, {3, 0}, 40);
  ASSERT_TRUE(cartridges.Load(stack, 5));
  EXPECT_EQ(QuantityOf(magazine), "5/30");
  // 4 of 30 is 13.3 %, so the count is coloured; 5 of 30 is 16.7 % and was shown plain above.
  cartridges.SetCartridgesCountLeft(4);  // less than 15 % are left
  EXPECT_EQ(QuantityOf(magazine), "<color=#E0563A>4</color>/30");
}

TEST_F(ItemViewTest, NamesOfPlayersAreNoMarkup) {
  items::Item& chip = PutInStash(meta::Chip, {0, 0});
  chip.GetComponent<items::AuthenticatorChipComponent>()->Nickname = items::AccountNickname{"<size=60>Rook", {}, {}};
  view.InitializeFrom(&chip, true, true);
  const auto labels = view.Object().FindAllBelow<engine::Label>();
  // The name must stay readable to its end, yet no label may contain the "<size" that would start
  // a tag.
  EXPECT_TRUE(std::ranges::any_of(labels, [](const auto* label) { return label->Text().ends_with("size=60>Rook"); }));
  EXPECT_TRUE(
      std::ranges::none_of(labels, [](const auto* label) { return label->Text().find("<size") != std::string::npos; }));
}

TEST_F(ItemViewTest, CoversTheCellsOfItsItem) {
  items::Item& board = PutInStash(meta::Board, {0, 0});  // takes 1 x 3 cells
  view.InitializeFrom(&board, true, true);
  view.SetCellSize(100, 10);
  const auto& rect = static_cast<engine::RectTransform&>(view.GetTransform());
  // Three cells of 100 with two gaps of 10 make a height of 320; a single column has no gap.
  EXPECT_EQ(rect.Size(), engine::Vec2(100, 320));

  view.InitializeFrom(nullptr, true, true);
  EXPECT_TRUE(view.ItemId().IsEmpty());
}

// Checks the events of a cell for taps, held presses and scrolling.
TEST_F(ItemViewTest, HeldPressesDragTheItem) {
  view.EventsHandler = this;
  view.ClickEventsHandler = this;
  auto& rect = static_cast<engine::RectTransform&>(view.GetTransform());
  rect.SetAnchoredPosition({100, -100});
  Pass();
  engine::ScriptedTouch& touch = app.Touch(0);

  touch.Down(100, 980);
  Pass(0.05);
  touch.Up();
  Pass();
  // Taking the text out also empties it, so the next gesture starts with nothing heard.
  EXPECT_EQ(std::exchange(heard, ""), "click ");

  touch.Down(100, 980);
  // The press has to rest before it moves to become a drag; the last gesture moves after only
  // 0.02.
  Pass(0.2);
  touch.Move(300, 700);
  Pass();
  touch.Up();
  Pass();
  EXPECT_EQ(std::exchange(heard, ""), "begin drag end ");

  touch.Down(100, 980);
  Pass(0.02);
  touch.Move(100, 700);  // moves too early for a drag, so the list scrolls
  Pass(0.3);
  touch.Up();
  Pass();
  // Holding on after the early move does not start a drag, and the press no longer counts as a
  // click either.
  EXPECT_EQ(std::exchange(heard, ""), "");

  view.SetVisible(false);
  EXPECT_EQ(heard, "disabled ");
  view.Clear();
}

TEST_F(ItemViewTest, MiceDragTheItemAsSoonAsTheyMove) {
  view.EventsHandler = this;
  view.ClickEventsHandler = this;
  static_cast<engine::RectTransform&>(view.GetTransform()).SetAnchoredPosition({100, -100});
  Pass();
  const auto press = [&](bool isDown, engine::Vec2 place) {
    app.Devices().PressMouse(engine::MouseButton::Left, isDown, place);
    Pass();
  };
  press(true, {100, 980});
  // Half a second without movement stays a click, because a mouse starts its drag by moving and
  // not by waiting.
  Pass(0.5);
  press(false, {100, 980});
  EXPECT_EQ(std::exchange(heard, ""), "click ") << "a slow click is still a click";
  press(true, {100, 980});
  app.Devices().MoveMouse({100, 700}, {0, -280});
  Pass(0.02);
  press(false, {100, 700});
  EXPECT_EQ(std::exchange(heard, ""), "begin drag end ");
  view.Clear();
}

TEST_F(ItemViewTest, ItemsFlyToTheirCells) {
  auto& flights = *dragAndDrop.FindBelow<DropItemViewAnimation>();
  // Counts active views only, so a view that is kept but hidden after its flight is left out.
  const auto flying = [&] { return flights.Object().FindAllBelow<ItemView>(engine::Search::Active).size(); };
  flights.SetVisible(false);  // screens begin with hidden animations
  flights.Play(PutInStash(meta::Board, {0, 0}), view);
  Pass(0.2);
  EXPECT_EQ(flying(), 1u);
  Pass(0.5);
  EXPECT_EQ(flying(), 0u);
}

TEST_F(ItemViewTest, GridsCutRangesThatStickOut) {
  app.Assets().AddFile("Cell", R"({"format": 1, "objects": [{"name": "Cell", "rect": {"size": [100, 100]},
    "components": [{"type": "GridCellView"}]}]})");
  app.Assets().AddFile("Grid", R"({"format": 1, "objects": [{"name": "Grid", "rect": {}, "components": [
    {"type": "VisualGridView", "_cellSize": [100, 100], "_spacing": [10, 10], "_cellTemplate": {"asset": "Cell"},
     "_generateLines": true}]}]})");
  auto& grid = ShowOnScreen<VisualGridView>("Grid");
  grid.SetGridSize({3, 2});
  Pass();
  // Three columns take 3 * 100 + 2 * 10 = 320, two rows 2 * 100 + 10 = 210.
  EXPECT_EQ(static_cast<engine::RectTransform&>(grid.GetTransform()).Size(), engine::Vec2(320, 210));
  std::vector<float> lines;
  for (const char* name : {"Line_0", "Line_1", "Line_2", "Line_3"})
    lines.push_back(
        static_cast<engine::RectTransform&>(grid.Object().FindChild(name)->GetTransform()).AnchoredPosition().x);
  // The outer lines lie on the edges, the inner ones in the middle of a gap: 100 + 5 = 105 and 210
  // + 5 = 215.
  EXPECT_EQ(lines, (std::vector<float>{0, 105, 215, 320}));

  const auto cell = [&](int32_t column, int32_t row) { return grid.TryGetCellView(column, row); };
  // The second argument is a size. Four columns from 2 on would reach column 5, but the grid ends
  // at 2, so one column of two rows remains.
  EXPECT_EQ(grid.GetCellRange({2, 0}, {4, 2}), (std::vector{cell(2, 0), cell(2, 1)}));
  // Two columns from -1 on are -1 and 0, and only 0 exists.
  EXPECT_EQ(grid.GetCellRange({-1, 1}, {2, 1}), std::vector{cell(0, 1)});
}

// The picture has 40 x 20 pixels, its place 100 x 100. Vertices begin at the bottom left and go clockwise.
TEST_F(ItemViewTest, IconsKeepTheirProportions) {
  app.Assets().AddFile("Icon", R"({"format": 1, "objects": [{"name": "Icon", "rect": {"size": [100, 100]},
    "components": [{"type": "Image"}, {"type": "ImageRotation"}]}]})");
  auto& rotation = ShowOnScreen<ImageRotation>("Icon");
  auto& image = *rotation.Find<engine::Image>();
  image.SetSprite(
      std::make_shared<const engine::Sprite>(engine::AssetRef<engine::Texture>(), engine::Rect{0, 0, 40, 20}));
  const auto firstCorner = [&] {
    std::array<engine::CanvasVertex, 4> vertices;
    rotation.Change(image, vertices);
    return engine::Vec2(vertices[0].position.x, vertices[0].position.y);
  };
  // The scale is 100 / 40 = 2.5, so the picture becomes 100 x 50 around the centre.
  EXPECT_EQ(firstCorner(), engine::Vec2(-50, -25));
  rotation.SetRotated(true);
  // A quarter turn clockwise takes (x, y) to (y, -x), so the same vertex is now the top left of a
  // 50 x 100 picture.
  EXPECT_EQ(firstCorner(), engine::Vec2(-25, 50));
}

}  // namespace ui
