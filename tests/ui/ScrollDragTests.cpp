/*
 * Checks who gets a drag when one scroll view lies within another, and how a list scrolls by
 * itself while a drag is held at its edge. The nested page is built from JSON with an exchangeable
 * component on the inner list, which decides whether a drag goes to the list, to the page or to
 * both. Real touches drive those tests, while the edge test hands drag events straight to the
 * component and counts frames.
 */
#include "ScreenFixture.h"
#include "engine/ui/ScrollView.h"
#include "ui/framework/layout/ScrollViewAutoScroll.h"

namespace ui {

// Tests a list within a page that scrolls sideways. Both are 1000 x 1000 pixels, with contents twice as large.
struct ScrollDragTest : ScreenTest {
  engine::SceneObject& ShowPage(std::string_view router) {
    constexpr std::string_view kPage = R"({"format": 1, "objects": [{"name": "Screen", "rect": {},
      "components": [{"type": "Canvas"}], "children": [{"name": "Page",
      "rect": {"anchorMin": [0, 0], "anchorMax": [0, 0], "pivot": [0, 0], "position": [0, 0], "size": [1000, 1000]},
      "components": [{"type": "ScrollView", "horizontal": true, "vertical": false, "content": {"ref": "wide"}}],
      "children": [{"name": "Wide", "id": "wide", "rect": {"size": [2000, 1000]}, "children": [{"name": "List",
        "rect": {"size": [2000, 1000]},
        "components": [{"type": "ScrollView", "content": {"ref": "high"}}, {"type": "NonDrawingGraphic"}, ROUTER],
        "children": [{"name": "High", "id": "high", "rect": {"size": [2000, 2000]}}]}]}]}]}]})";
    std::string text(kPage);
    // 6 is the length of the placeholder, which is replaced by the JSON of the component under
    // test.
    text.replace(text.find("ROUTER"), 6, router);
    app.Assets().AddFile("Page", std::move(text));
    engine::SceneObject& page = *engine::Instantiate(app.LoadTemplate("Page"));
    // One frame passes before the page is touched or measured.
    app.Step();
    return page;
  }
  static engine::Vec2 Place(const engine::SceneObject& page, std::string_view content) {
    return engine::RectTransform::Of(*page.FindChild(content))->AnchoredPosition();
  }
  // The finger stays down, so a test can look at the state during the drag and must lift it
  // itself. Press and movement need a frame each to be seen as two events.
  void Drag(engine::Vec2 by) {
    app.Touch(0).Down(500, 500);
    app.Step();
    app.Touch(0).Move(500 + by.x, 500 + by.y);
    app.Step();
  }
};

// The two angles enclose the limit: 30 degrees still count as sideways, 40 degrees don't. A
// sideways drag disables the list until the finger is lifted, which keeps it from scrolling along.
TEST_F(ScrollDragTest, OnlySidewaysDragsLeaveTheList) {
  const engine::SceneObject& page = ShowPage(R"({"type": "HorizontalEventsRouter"})");
  const auto& list = *page.FindChild("List")->Find<engine::ScrollView>();

  Drag({-100, 57});  // at 30 degrees
  EXPECT_LT(Place(page, "Wide").x, -50);
  EXPECT_EQ(Place(page, "High").y, 0);
  EXPECT_FALSE(list.IsEnabled());
  app.Touch(0).Up();
  app.Step();
  EXPECT_TRUE(list.IsEnabled());

  const engine::SceneObject& other = ShowPage(R"({"type": "HorizontalEventsRouter"})");
  Drag({-100, 84});  // at 40 degrees
  EXPECT_EQ(Place(other, "Wide").x, 0);
  EXPECT_GT(Place(other, "High").y, 50);
}

TEST_F(ScrollDragTest, PropagatedDragsMoveBoth) {
  const engine::SceneObject& page = ShowPage(R"({"type": "ScrollEventsPropagation"})");
  Drag({-100, 84});
  EXPECT_LT(Place(page, "Wide").x, -50);
  EXPECT_GT(Place(page, "High").y, 50);
}

TEST_F(ScrollDragTest, ListsScrollWhileADragIsHeldAtTheirEdge) {
  app.Assets().AddFile("List", R"({"format": 1, "objects": [{"name": "Screen", "rect": {},
    "components": [{"type": "Canvas"}], "children": [{"name": "List", "rect": {"size": [400, 1000]},
    "components": [{"type": "ScrollView", "id": "list", "content": {"ref": "rows"}},
                   {"type": "ScrollViewAutoScroll", "_target": {"ref": "list"}}],
    "children": [{"id": "rows", "name": "Rows", "rect": {"size": [400, 3000]}}]}]}]})");
  auto& autoScroll = Show<ScrollViewAutoScroll>("List");  // in the middle of a screen of 1920 x 1080 pixels
  auto& list = *autoScroll.Find<engine::ScrollView>();
  app.Step();
  // One event is enough for several frames: the component goes on with the last position it was
  // told.
  const auto hold = [&](float y, float movement) {
    engine::PointerEvent e;
    e.position = {960, y};
    e.delta = {0, movement};
    autoScroll.HandleDragEvent(e);
  };
  const auto scrolled = [&](int frames) {
    const float before = list.NormalizedPosition().y;
    for (int i = 0; i < frames; ++i) app.Step(0.125);
    return list.NormalizedPosition().y - before;
  };

  // The list is 1000 high in the middle of 1080, so it reaches from 40 to 1040. A movement of 10
  // is let through, one of 11 is too fast.
  hold(1040, 10);  // at the upper edge
  EXPECT_EQ(scrolled(3), 0);
  hold(1040, 11);  // a fast pointer starts the delay anew
  EXPECT_EQ(scrolled(4), 0);
  EXPECT_NEAR(scrolled(4), 0.05f, 1e-3f);
  hold(990, 0);
  // 990 is 50 pixels inside the edge. One frame of 0.125 s at a speed of 0.2 gives 0.025; at 940,
  // 100 pixels inside, nothing moves.
  EXPECT_NEAR(scrolled(1), 0.125f * 0.2f, 1e-3f);  // half way out of the band at the edge
  hold(940, 0);
  EXPECT_EQ(scrolled(8), 0);
  hold(40, 0);  // at the lower edge, where the delay begins anew
  EXPECT_EQ(scrolled(4), 0);
  EXPECT_NEAR(scrolled(4), -0.05f, 1e-3f);
}

}  // namespace ui
