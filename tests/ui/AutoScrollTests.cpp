/*
 * Scrolls lists by code and checks where their content comes to rest. The fixture loads one list
 * whose sizes give round numbers, and Place() reads how far its column has moved up, from 0 at the
 * top to 600 at the bottom. Requests without animation are checked at once, animated or delayed
 * ones after steps of app.Step. The last two tests look at components that depend on the scroll
 * position: the soft edges of the mask and a slide show that moves on by itself.
 */
#include "ScreenFixture.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "ui/controllers/Bindings.h"
#include "ui/framework/layout/ScrollViewAutoScrollTo.h"

namespace ui {

struct ResettingView final : BaseView {
  ENGINE_TYPE(ResettingView)
  ResetScrollBinding<> Reset;
};

void ResettingView::Describe(engine::TypeBuilder<ResettingView>& t) {
  t.Base<BaseView>();
  t.Field("Reset", &ResettingView::Reset);
}

using Position = ScrollToOptions::ClampPosition;

// A window of 400 x 400 units in the middle of the screen shows a column 1000 units high. The column has a row of 100
// units at 500, and a high row of 500 units at 100.
struct AutoScrollTest : ScreenTest {
  AutoScrollTest() {
    // The type has to be known before the list is loaded, because the file names ResettingView.
    engine::TypeRegistry::Shared().Add<ResettingView>();
    app.Assets().AddFile("List", R"({"format": 1, "objects": [{"name": "Screen", "rect": {},
      "components": [{"type": "Canvas"}], "children": [{"name": "List", "rect": {"size": [400, 400]}, "components": [
        {"type": "ScrollView", "content": {"ref": "rows"}, "verticalBar": {"ref": "bar"}}, {"type": "NonDrawingGraphic"},
        {"type": "ScrollViewAutoScrollTo", "id": "auto"}, {"type": "ResettingView", "Reset": {"_scroll": {"ref": "auto"}}},
        {"type": "RectMask", "id": "mask", "softness": {"x": 0, "y": 50}},
        {"type": "ScrollViewRectMaskPaddingController", "_rectMask2D": {"ref": "mask"}, "_offset": [1, 2, 3, 4]}],
      "children": [
        {"name": "Bar", "rect": {}, "components": [{"type": "Scrollbar", "id": "bar"}]},
        {"name": "Rows", "id": "rows",
         "rect": {"anchorMin": [0.5, 1], "anchorMax": [0.5, 1], "pivot": [0.5, 1], "size": [300, 1000]}, "children": [
           {"name": "Row", "rect": {"anchorMin": [0, 1], "anchorMax": [1, 1], "position": [0, -550], "size": [0, 100]}},
           {"name": "High", "rect": {"anchorMin": [0, 1], "anchorMax": [1, 1], "position": [0, -350], "size": [0, 500]}}]
        }]}]}]})");
    list = &Show<ScrollViewAutoScrollTo>("List");
    scroll = list->Find<engine::ScrollView>();
    app.Step();
  }
  float Place() const { return scroll->Content()->AnchoredPosition().y; }
  // The name has to exist among the column's children, as the result is dereferenced without a
  // check.
  const engine::RectTransform& Row(std::string_view name) const {
    return *engine::RectTransform::Of(*scroll->Content()->Object().FindChild(name));
  }

  ScrollViewAutoScrollTo* list;
  engine::ScrollView* scroll;
};

TEST_F(AutoScrollTest, StaysWithinTheContent) {
  // The column can move by 1000 - 400 = 600. The limit holds for either sign, so -900 ends at
  // -600. The 70 for x is dropped, since a column of 300 fits into the window.
  for (const auto& [asked, place] : {std::pair(900.0f, 600.0f), {250, 250}, {-900, -600}}) {
    list->ScrollToAnchoredPosition({70, asked}, false);
    EXPECT_EQ(scroll->Content()->AnchoredPosition(), engine::Vec2(0, place)) << asked;
  }
  // Normalized heights count from the bottom, so -0.2 is cut to 0, which is the lower end at 600.
  list->ScrollToNormalizedPosition({1.5f, -0.2f}, false);
  EXPECT_EQ(scroll->Content()->AnchoredPosition(), engine::Vec2(0, 600)) << "narrow columns stay in the middle";

  Property<Unit> reset;
  ResetScrollBinding<>& binding = list->Find<ResettingView>()->Reset;
  // Binding resets the list once by itself; it stood at 600 before.
  binding.Bind(reset);
  EXPECT_NEAR(Place(), 0, 1e-3f);
  list->ScrollToAnchoredPosition({0, 600}, true);
  app.Step(0.1);
  // The reset comes in the middle of an animated scroll and has to end it, or the next second
  // would carry the list on to 600.
  reset.OnNext({});
  for (int i = 0; i < 10; ++i) app.Step(0.1);
  EXPECT_NEAR(Place(), 0, 1e-3f);
  // The view outlives the local property, so the binding lets go of it first.
  binding.Clear();
}

TEST_F(AutoScrollTest, BringsElementsIntoView) {
  // Row covers 500 to 600. Start puts its top at the window's top, End gives 600 - 400 = 200, and
  // Center gives 500 - (400 - 100) / 2 = 350. High covers 100 to 600 and is too high for the
  // window, so ClampToEnd shows its end at 600 - 400 = 200. The padding turns 500 into 470, but
  // the clamped 200 into 230.
  const struct {
    const char* row;
    ScrollToOptions options;
    float place;
  } cases[] = {
      {"Row", {.Position = Position::Start}, 500},
      {"Row", {.Position = Position::Center}, 350},
      {"Row", {.Position = Position::End}, 200},
      {"Row", {.Position = Position::Start, .Padding = {0, 30}}, 470},
      {"High", {.Position = Position::Start}, 100},
      {"High", {.Position = Position::Start, .ClampToEnd = true}, 200},
      {"High", {.Position = Position::Start, .ClampToEnd = true, .Padding = {0, 30}}, 230},
  };
  for (const float start : {0.0f, 600.0f})
    for (auto [row, options, place] : cases) {
      list->ScrollToAnchoredPosition({0, start}, false);
      // The loop works on a copy of each case, so this leaves the table as it is for the second
      // start.
      options.Animate = false;
      list->ScrollTo(Row(row), options);
      EXPECT_NEAR(Place(), place, 1e-3f) << row << " from " << start;
    }

  // At 300 the window shows 300 to 700 with the whole row in it, so nothing moves. At 150 it ends
  // at 550, and a row cut in half doesn't count as inside.
  list->ScrollToAnchoredPosition({0, 300}, false);
  list->ScrollTo(Row("Row"), {.Animate = false, .SkipIfInside = true});
  EXPECT_EQ(Place(), 300);
  list->ScrollToAnchoredPosition({0, 150}, false);  // half of the row is visible
  list->ScrollTo(Row("Row"), {.Animate = false, .SkipIfInside = true});
  EXPECT_NEAR(Place(), 500, 1e-3f);
}

TEST_F(AutoScrollTest, TouchesStopTheScrolling) {
  list->ScrollTo(Row("Row"), {});
  app.Step(0.1);
  app.Touch(0).Down(960, 540);
  app.Step(0.1);
  app.Touch(0).Move(960, 500);
  app.Step(0.01);
  const float place = Place();
  EXPECT_GT(place, 50);
  EXPECT_LT(place, 450);
  // Another second passes with the finger down, and the scroll must not go on.
  for (int i = 0; i < 5; ++i) app.Step(0.2);
  EXPECT_EQ(Place(), place);
}

TEST_F(AutoScrollTest, OnlyTheLastDelayedScrollCounts) {
  // The second call replaces the first, which would have brought High to 100. Its two delays
  // follow each other: after three frames, or 0.3 s, both 2 frames and 0.25 s are over, yet the
  // list still waits.
  list->ScrollToWithDelay(Row("High"), {.Animate = false}, 1, 0);
  list->ScrollToWithDelay(Row("Row"), {.Animate = false}, 2, 0.25f);
  for (int i = 0; i < 3; ++i) app.Step(0.1);
  EXPECT_EQ(Place(), 0);
  for (int i = 0; i < 3; ++i) app.Step(0.1);
  EXPECT_NEAR(Place(), 500, 1e-3f);
  list->ScrollToWithDelay(Row("High"), {.Animate = false}, 0, 0);
  EXPECT_NEAR(Place(), 100, 1e-3f);

  list->Object().SetActive(false);
  // An inactive list ignores the request. Once active again it stands at the top, neither at 100
  // nor at 500.
  list->ScrollToWithDelay(Row("Row"), {.Animate = false}, 0, 0);
  EXPECT_NEAR(Place(), 100, 1e-3f);
  list->Object().SetActive(true);
  EXPECT_EQ(Place(), 0);
}

TEST_F(AutoScrollTest, OnlyEdgesWithMoreBehindThemAreSoft) {
  const auto& mask = *list->Find<engine::RectMask>();
  // An edge with nothing behind it moves out by the softness of 50, which takes its soft part out
  // of the window: 4 - 50 = -46 at the top, 2 - 50 = -48 at the bottom. Other edges keep the plain
  // _offset.
  for (const auto& [place, bottom, top] : {std::tuple(0.0f, 2.0f, -46.0f), {300, 2, 4}, {600, -48, 4}}) {
    list->ScrollToAnchoredPosition({0, place}, false);
    app.Step();
    EXPECT_EQ(mask.Padding(), engine::Vec4(1, bottom, 3, top)) << place;
    EXPECT_EQ(mask.Softness().y, 50) << place;
  }
  // 390 units fit into 400, so there is nothing to scroll to. Now the softness itself goes to 0
  // and the padding is the plain _offset.
  scroll->Content()->SetSize(engine::Axis::Y, 390);
  for (int i = 0; i < 100; ++i) app.Step();
  EXPECT_EQ(mask.Padding(), engine::Vec4(1, 2, 3, 4));
  EXPECT_EQ(mask.Softness().y, 0);
}

TEST_F(AutoScrollTest, CyclesThroughVisibleSlides) {
  app.Assets().AddFile("Show",
                       R"({"format": 1, "objects": [{"name": "Screen", "rect": {}, "components": [{"type": "Canvas"}],
    "children": [{"name": "Show", "rect": {"size": [100, 100]}, "components": [
      {"type": "ScrollView", "content": {"ref": "slides"}, "horizontal": true, "vertical": false},
      {"type": "ScrollViewAutoScrollTo", "id": "auto", "_animationTime": 0.1},
      {"type": "CycleThroughAutoScroll", "_autoScroll": {"ref": "auto"}, "_containerRoot": {"ref": "slides"}, "_showTime": 1}],
    "children": [{"name": "Slides", "id": "slides", "rect": {"anchorMin": [0, 0.5], "anchorMax": [0, 0.5], "pivot": [0, 0.5]},
      "components": [{"type": "RowGroup", "sizesWidths": false}, {"type": "ContentFitter", "horizontal": "Preferred"}],
      "children": [{"rect": {}}, {"rect": {}, "active": false}, {"rect": {}}, {"rect": {}}]}]}]}]})");
  const auto& show = *Show<CycleThroughAutoScroll>("Show").Find<engine::ScrollView>();
  std::string shown;
  // A look at the show every 5 * 0.125 = 0.625 s. A slide takes about 1.1 s, its show time and the
  // scroll, so the third is still there at 3.125 s and the first is back at 3.75 s. The inactive
  // child gets neither room nor a turn.
  for (int i = 0; i < 8; ++i) {
    for (int frame = 0; frame < 5; ++frame) app.Step(0.125);
    shown += std::to_string(std::lround(-show.Content()->AnchoredPosition().x / 100));
  }
  EXPECT_EQ(shown, "01122001");
  while (show.Content()->Object().ChildCount() > 0) engine::DestroyNow(&show.Content()->Object().Child(0));
  // Without slides the show has nowhere to go, and its turns still have to pass without harm.
  for (int i = 0; i < 20; ++i) app.Step(0.125);
}

}  // namespace ui
